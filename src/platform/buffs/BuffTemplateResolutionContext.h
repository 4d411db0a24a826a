#pragma once

#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/FP.h"
#include "platform/assets/Any.h"
#include "zek/assets/buffs/common/buffs.fwd.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace platform {

/// A value that a source gives: where a template's curve is read, and the state that it was taken
/// from. A level n is the number n.
struct BuffTemplateResolvedValue {
    zek::assets::proto2any::common::Any SourceData;
    base::FP CurveXValue;
};

/// A value that a source gives, with the state unpacked.
template <class T>
struct TypedBuffTemplateResolvedValue {
    T SourceData;
    base::FP CurveXValue;
};

/// What one resolution of buff templates begins with and finds on its way: data of the caller, the
/// sources that the templates need, and their values. One thread at a time.
class BuffTemplateResolutionContext {
public:
    using Any = zek::assets::proto2any::common::Any;
    /// A source's type with the keys that are needed of it, each in the order of its first need.
    using Requirement = std::pair<std::string, std::vector<std::string>>;

    /// This context and then the others, each replacing what an earlier one knew of a source type.
    BuffTemplateResolutionContext Combined(
        std::span<const BuffTemplateResolutionContext* const> others) const;

    void AddContextData(std::string contextKey, Any data);
    /// None if there is no such entry or if it is of another type.
    template <class T>
    std::optional<T> TryGetContextData(const std::string& contextKey) const {
        const auto found = _contextData.find(contextKey);
        if (found == _contextData.end()) return std::nullopt;
        return zek::assets::proto2any::common::TryUnpack<T>(found->second);
    }

    const std::vector<Requirement>& SourceRequirements() const { return _requirements; }
    void AddSourceRequirement(const std::string& sourceType, const std::string& sourceKey);
    void CopySourceRequirementsFrom(const BuffTemplateResolutionContext& other);
    /// Whether every key that is needed of the type has a value.
    bool FulfillsSourceRequirements(const std::string& sourceType) const;

    void AddSourceValue(const std::string& sourceType, const std::string& sourceKey,
                        BuffTemplateResolvedValue value);
    /// Null if there is none.
    const BuffTemplateResolvedValue* TryResolveValue(const std::string& sourceType,
                                                     const std::string& sourceKey) const;
    /// For the source of the curve's x.
    const BuffTemplateResolvedValue* TryResolveValueForCurve(
        const zek::assets::buffs::common::BuffTemplateCurveWithSource& curve) const;
    template <class T>
    std::optional<TypedBuffTemplateResolvedValue<T>> TryResolveValueTyped(
        const std::string& sourceType, const std::string& sourceKey) const {
        return Typed<T>(TryResolveValue(sourceType, sourceKey));
    }
    template <class T>
    std::optional<TypedBuffTemplateResolvedValue<T>> TryResolveValueForCurveTyped(
        const zek::assets::buffs::common::BuffTemplateCurveWithSource& curve) const {
        return Typed<T>(TryResolveValueForCurve(curve));
    }

private:
    template <class T>
    static std::optional<TypedBuffTemplateResolvedValue<T>> Typed(
        const BuffTemplateResolvedValue* value) {
        if (!value) return std::nullopt;
        auto data = zek::assets::proto2any::common::TryUnpack<T>(value->SourceData);
        if (!data) return std::nullopt;
        return TypedBuffTemplateResolvedValue<T>{std::move(*data), value->CurveXValue};
    }
    std::vector<std::string>* FindRequirement(const std::string& sourceType);

    using Values = std::unordered_map<std::string, BuffTemplateResolvedValue>;

    std::vector<Requirement> _requirements;
    std::unordered_map<std::string, Values> _values;
    std::unordered_map<std::string, Any> _contextData;
};

}  // namespace platform
