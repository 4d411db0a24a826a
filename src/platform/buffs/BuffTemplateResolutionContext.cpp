/*
 * Keeps track of the source values that templates need and of those that are known, along with
 * context data by key. Requirements and values are stored separately by source type: adding one
 * doesn't touch the other, and `FulfillsSourceRequirements` compares them. Curves then look up
 * their x value by source and key.
 */
#include "platform/buffs/BuffTemplateResolutionContext.h"

#include <algorithm>

#include "zek/assets/buffs/common/buffs.pb.h"

namespace platform {

// Returns a new context and leaves this one as it is. Later contexts win. Requirements and values
// are replaced per source type, not merged: if this context requires keys a and b of a type and
// another requires only c, the result requires only c.
BuffTemplateResolutionContext BuffTemplateResolutionContext::Combined(
    std::span<const BuffTemplateResolutionContext* const> others) const {
    BuffTemplateResolutionContext all = *this;
    for (const BuffTemplateResolutionContext* other : others) {
        for (const auto& [type, keys] : other->_requirements) {
            if (std::vector<std::string>* known = all.FindRequirement(type)) {
                *known = keys;
            } else {
                all._requirements.emplace_back(type, keys);
            }
        }
        for (const auto& [type, values] : other->_values) all._values[type] = values;
        for (const auto& [key, data] : other->_contextData) all._contextData[key] = data;
    }
    return all;
}

void BuffTemplateResolutionContext::AddContextData(std::string contextKey, Any data) {
    _contextData[std::move(contextKey)] = std::move(data);
}

// The result points into `_requirements`, so callers change the context through it.
std::vector<std::string>* BuffTemplateResolutionContext::FindRequirement(
    const std::string& sourceType) {
    const auto found = std::ranges::find(_requirements, sourceType, &Requirement::first);
    return found == _requirements.end() ? nullptr : &found->second;
}

void BuffTemplateResolutionContext::AddSourceRequirement(const std::string& sourceType,
                                                         const std::string& sourceKey) {
    std::vector<std::string>* keys = FindRequirement(sourceType);
    if (!keys) keys = &_requirements.emplace_back(sourceType, std::vector<std::string>()).second;
    // Keeps each key once, in the order in which the keys were first added.
    if (std::ranges::find(*keys, sourceKey) == keys->end()) keys->push_back(sourceKey);
}

// Merges key by key, unlike `Combined`: a and b here plus b and c there give a, b and c.
void BuffTemplateResolutionContext::CopySourceRequirementsFrom(
    const BuffTemplateResolutionContext& other) {
    for (const auto& [type, keys] : other._requirements) {
        for (const std::string& key : keys) AddSourceRequirement(type, key);
    }
}

// A type without requirements counts as fulfilled. Otherwise each key needs a value: with a and b
// required and only a known, the result is false.
bool BuffTemplateResolutionContext::FulfillsSourceRequirements(
    const std::string& sourceType) const {
    const auto found = std::ranges::find(_requirements, sourceType, &Requirement::first);
    if (found == _requirements.end()) return true;
    const auto values = _values.find(sourceType);
    return values != _values.end() && std::ranges::all_of(found->second, [&](const auto& key) {
               return values->second.contains(key);
           });
}

// A later value for the same type and key replaces the earlier one.
void BuffTemplateResolutionContext::AddSourceValue(const std::string& sourceType,
                                                   const std::string& sourceKey,
                                                   BuffTemplateResolvedValue value) {
    _values[sourceType].insert_or_assign(sourceKey, std::move(value));
}

// The value remains owned by this context. Null means that there is none.
const BuffTemplateResolvedValue* BuffTemplateResolutionContext::TryResolveValue(
    const std::string& sourceType, const std::string& sourceKey) const {
    if (sourceType.empty() || sourceKey.empty()) return nullptr;
    const auto values = _values.find(sourceType);
    if (values == _values.end()) return nullptr;
    const auto found = values->second.find(sourceKey);
    return found == values->second.end() ? nullptr : &found->second;
}

// A curve without a source yields null, because unset protobuf fields read as empty strings, which
// `TryResolveValue` rejects.
const BuffTemplateResolvedValue* BuffTemplateResolutionContext::TryResolveValueForCurve(
    const zek::assets::buffs::common::BuffTemplateCurveWithSource& curve) const {
    return TryResolveValue(curve.source_for_x().source(), curve.source_for_x().key());
}

}  // namespace platform
