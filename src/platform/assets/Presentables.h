#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <ranges>
#include <vector>

#include "platform/assets/Any.h"
#include "zek/assets/presentables/common/presentables.fwd.h"
#include "zek/assets/providers/common/data.fwd.h"

/// Presentables are messages of any type that describe how to display a config object. A
/// presentable may refer to another object. With expansion, the presentables of that object are
/// found, too.
namespace zek::assets::presentables::common {

/// Receives a packed presentable. Returns true to end the search.
using PresentableVisitor = std::function<bool(const proto2any::common::Any&)>;

/// Visits the presentables of one type. Returns true if the visitor ended the search.
bool VisitPresentables(const PresentablesContainer& container,
                       const google::protobuf::Descriptor& type, bool includeExpansion,
                       const PresentableVisitor& visit);

/// Returns the first presentable of type T, or nullopt.
template <class T, class Container>
std::optional<T> TryGetPresentable(const Container& container, bool includeExpansion = true) {
    std::optional<T> result;
    VisitPresentables(container, *T::descriptor(), includeExpansion, [&](const auto& any) {
        result = proto2any::common::TryUnpack<T>(any);
        return result.has_value();
    });
    return result;
}

template <class T, class Container>
std::vector<T> TryGetPresentables(const Container& container, bool includeExpansion = true) {
    std::vector<T> result;
    VisitPresentables(container, *T::descriptor(), includeExpansion, [&](const auto& any) {
        if (auto presentable = proto2any::common::TryUnpack<T>(any)) {
            result.push_back(*std::move(presentable));
        }
        return false;
    });
    return result;
}

}  // namespace zek::assets::presentables::common

namespace platform {

/// Base class for objects with presentables: first those of the object's asset, then those that the
/// client has added to the object.
class WithPresentablesContainer {
public:
    using ProviderTypeData = zek::assets::providers::common::ProviderTypeData;
    using PresentablesContainer = zek::assets::presentables::common::PresentablesContainer;

    WithPresentablesContainer();
    WithPresentablesContainer(const WithPresentablesContainer&) = delete;
    WithPresentablesContainer& operator=(const WithPresentablesContainer&) = delete;
    virtual ~WithPresentablesContainer();

    template <class T>
    std::optional<T> TryGetPresentable(bool includeExpansion = true) const {
        return zek::assets::presentables::common::TryGetPresentable<T>(*this, includeExpansion);
    }
    template <class T>
    std::vector<T> TryGetPresentables(bool includeExpansion = true) const {
        return zek::assets::presentables::common::TryGetPresentables<T>(*this, includeExpansion);
    }

    int NumPresentables() const;
    std::vector<const ProviderTypeData*> PresentableSources() const;

    // These return how many they added.
    int AddPresentables(const google::protobuf::Message& presentable);
    int AddPresentables(const ProviderTypeData& presentable);
    int AddPresentables(const PresentablesContainer& container);
    int AddPresentables(const WithPresentablesContainer& container);
    template <std::ranges::input_range Presentables>
    int AddPresentables(const Presentables& presentables) {
        int added = 0;
        for (const auto& presentable : presentables) added += AddPresentables(presentable);
        return added;
    }

protected:
    /// Returns the asset's container, or null.
    virtual const PresentablesContainer* PresentablesContainerFrom() const = 0;

private:
    friend struct PresentablesSearch;

    const std::unique_ptr<PresentablesContainer> _dynamicPresentables;
};

bool VisitPresentables(const WithPresentablesContainer& container,
                       const google::protobuf::Descriptor& type, bool includeExpansion,
                       const zek::assets::presentables::common::PresentableVisitor& visit);

}  // namespace platform
