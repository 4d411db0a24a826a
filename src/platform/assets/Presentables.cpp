#include "platform/assets/Presentables.h"

#include <algorithm>

#include "platform/assets/PresentableExpansionManager.h"
#include "zek/assets/presentables/common/presentables.pb.h"

namespace platform {

using zek::assets::presentables::common::PresentableVisitor;

/// One search through containers and, where presentables refer to others, through those.
struct PresentablesSearch {
    using PresentablesContainer = WithPresentablesContainer::PresentablesContainer;

    const google::protobuf::Descriptor& Type;
    const PresentableVisitor& Visit;
    /// The containers being searched now. Content may refer in circles.
    std::vector<const PresentablesContainer*> Path;

    bool In(const WithPresentablesContainer& object, bool includeExpansion) {
        const auto* asset = object.PresentablesContainerFrom();
        return (asset && In(*asset, includeExpansion)) ||
               In(*object._dynamicPresentables, includeExpansion || asset);
    }

    bool In(const PresentablesContainer& container, bool includeExpansion) {
        if (std::ranges::find(Path, &container) != Path.end()) return false;
        Path.push_back(&container);
        const bool ended = InSources(container) || (includeExpansion && InExpansionsOf(container));
        Path.pop_back();
        return ended;
    }

private:
    bool InSources(const PresentablesContainer& container) {
        return std::ranges::any_of(container.sources(), [&](const auto& source) {
            return source.has_data() && Is(source.data(), Type) && Visit(source.data());
        });
    }

    bool InExpansionsOf(const PresentablesContainer& container) {
        if (!PresentableExpansionManager::IsInitialized()) return false;
        for (const auto& source : container.sources()) {
            const auto& manager = PresentableExpansionManager::Instance();
            for (const auto& expanded : manager.GetExpandedContainers(source)) {
                if (In(*expanded, true)) return true;
            }
        }
        return false;
    }
};

bool VisitPresentables(const WithPresentablesContainer& container,
                       const google::protobuf::Descriptor& type, bool includeExpansion,
                       const PresentableVisitor& visit) {
    return PresentablesSearch{type, visit, {}}.In(container, includeExpansion);
}

WithPresentablesContainer::WithPresentablesContainer()
    : _dynamicPresentables(std::make_unique<PresentablesContainer>()) {}

WithPresentablesContainer::~WithPresentablesContainer() = default;

int WithPresentablesContainer::NumPresentables() const {
    return static_cast<int>(PresentableSources().size());
}

std::vector<const WithPresentablesContainer::ProviderTypeData*>
WithPresentablesContainer::PresentableSources() const {
    std::vector<const ProviderTypeData*> sources;
    const auto add = [&](const PresentablesContainer& container) {
        for (const auto& source : container.sources()) sources.push_back(&source);
    };
    if (const auto* asset = PresentablesContainerFrom()) add(*asset);
    add(*_dynamicPresentables);
    return sources;
}

int WithPresentablesContainer::AddPresentables(const google::protobuf::Message& presentable) {
    *_dynamicPresentables->add_sources()->mutable_data() =
        zek::assets::proto2any::common::Pack(presentable);
    return 1;
}

int WithPresentablesContainer::AddPresentables(const ProviderTypeData& presentable) {
    *_dynamicPresentables->add_sources() = presentable;
    return 1;
}

int WithPresentablesContainer::AddPresentables(const PresentablesContainer& container) {
    return AddPresentables(container.sources());
}

int WithPresentablesContainer::AddPresentables(const WithPresentablesContainer& container) {
    const auto sources = container.PresentableSources();
    for (const auto* source : sources) AddPresentables(*source);
    return static_cast<int>(sources.size());
}

}  // namespace platform

namespace zek::assets::presentables::common {

bool VisitPresentables(const PresentablesContainer& container,
                       const google::protobuf::Descriptor& type, bool includeExpansion,
                       const PresentableVisitor& visit) {
    return platform::PresentablesSearch{type, visit, {}}.In(container, includeExpansion);
}

}  // namespace zek::assets::presentables::common
