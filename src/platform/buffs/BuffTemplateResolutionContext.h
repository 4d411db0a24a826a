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

/// A value provided by a source: the x at which a template's curve is evaluated, and the state from
/// which it was taken. For level n, x is the number n.
struct BuffTemplateResolvedValue {
    zek::assets::proto2any::common::Any SourceData;
    base::FP CurveXValue;
};

/// Like `BuffTemplateResolvedValue`, with the state unpacked.
template <class T>
struct TypedBuffTemplateResolvedValue {
    T SourceData;
    base::FP CurveXValue;
};

/// The input and intermediate results for resolving buff templates: the caller's data, the sources
/// that the templates need, and their values. Not thread-safe.
class BuffTemplateResolutionContext {
public:
    using Any = zek::assets::proto2any::common::Any;
    /// A source type with its required keys. Both types and keys are in the order in which they
    /// were first required.
    using Requirement = std::pair<std::string, std::vector<std::string>>;

    /// Returns a combination of this context and the others. Each context replaces what earlier
    /// ones knew about a source type.
    BuffTemplateResolutionContext Combined(
        std::span<const BuffTemplateResolutionContext* const> others) const;

    void AddContextData(std::string contextKey, Any data);
    /// Returns nullopt if there is no such entry or if it has another type.
    template <class T>
    std::optional<T> TryGetContextData(const std::string& contextKey) const {
        const auto found = _contextData.find(contextKey);
        if (found == _contextData.end()) return std::nullopt;
        return zek::assets::proto2any::common::TryUnpack<T>(found->second);
    }

    const std::vector<Requirement>& SourceRequirements() const { return _requirements; }
    void AddSourceRequirement(const std::string& sourceType, const std::string& sourceKey);
    void CopySourceRequirementsFrom(const BuffTemplateResolutionContext& other);
    /// True if every required key of the source type has a value.
    bool FulfillsSourceRequirements(const std::string& sourceType) const;

    void AddSourceValue(const std::string& sourceType, const std::string& sourceKey,
                        BuffTemplateResolvedValue value);
    /// Returns null if there is no value.
    const BuffTemplateResolvedValue* TryResolveValue(const std::string& sourceType,
                                                     const std::string& sourceKey) const;
    /// Returns the value for the source of the curve's x, or null.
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
