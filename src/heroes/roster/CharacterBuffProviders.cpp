/*
 * Replaces the sources in hero buffs with values from a resolution context. Each Resolve builds a
 * new message, leaves its input unchanged and appends failures to the caller's list, so a result
 * may be incomplete if errors were added. AddFormatting then turns the presentable values into
 * named fields for localized texts.
 */
#include "heroes/roster/CharacterBuffProviders.h"

#include "heroes/schemas/HeroStats.h"

namespace heroes {

using namespace trov::assets::characters::common;
using platform::BuffTemplateResolutionContext;

namespace {

/// Resolves a single value. Errors are collected, so that the remaining values are still resolved.
template <class Value>
void ResolveOne(const BuffTemplateResolutionContext& context, Value& value, const std::string& name,
                std::vector<std::exception_ptr>& errors) {
    try {
        platform::ResolveCurveValue(context, value);
    } catch (const base::Exception& error) {
        // Adds the value's name to the message, since the caller gets the errors as a flat list.
        // Exceptions of types outside base::Exception aren't caught.
        errors.push_back(std::make_exception_ptr(
            base::InvalidOperationError(std::string(error.what()) + " for " + name)));
    }
}

}  // namespace

StatBuff CharactersStatBuffProvider::Resolve(const BuffTemplateResolutionContext& context,
                                             const StatBuff& data,
                                             std::vector<std::exception_ptr>& errors) const {
    StatBuff resolved = data;
    const auto& reflection = *resolved.GetReflection();
    std::vector<const google::protobuf::FieldDescriptor*> fields;
    // ListFields returns only fields that are set, so stats the buff doesn't touch stay unset.
    reflection.ListFields(resolved, &fields);
    for (const auto* const field : fields) {
        const HeroStat* const stat = FindHeroStat(field->name());
        if (!stat) continue;
        // The cast is unchecked and relies on each field that FindHeroStat knows being a
        // StatBuffValue. A stat field of another type would break it.
        auto& value = static_cast<StatBuffValue&>(*reflection.MutableMessage(&resolved, field));
        ResolveOne(context, value, "stat value '" + std::string(stat->Property) + "'", errors);
    }
    return resolved;
}

PowerIndexConfiguration CharactersPowerIndexBuffProvider::Resolve(
    const BuffTemplateResolutionContext& context, const PowerIndexConfiguration& data,
    std::vector<std::exception_ptr>& errors) const {
    PowerIndexConfiguration resolved = data;
    for (PowerIndexValue& value : *resolved.mutable_power_index_values()) {
        ResolveOne(context, value, "power index configuration", errors);
    }
    return resolved;
}

PresentableBuffValues CharactersPresentableBuffProvider::Resolve(
    const BuffTemplateResolutionContext& context, const PresentableBuffSources& data,
    std::vector<std::exception_ptr>& errors) const {
    PresentableBuffValues resolved;
    for (const PresentableVariable& variable : data.variables()) {
        const auto& source = variable.source();
        // A fixed number takes precedence and needs no lookup in the context.
        if (variable.has_double_value()) {
            resolved.add_values(variable.double_value());
        } else if (!variable.has_source()) {
            continue;
        } else if (source.source().empty() || source.key().empty()) {
            // An incomplete source counts as 0 and not as an error, and the zero keeps the place
            // that AddFormatting numbers.
            resolved.add_values(0);
        } else if (const auto* const value =
                       context.TryResolveValue(source.source(), source.key())) {
            resolved.add_values(value->CurveXValue.ToFloat());
        } else {
            errors.push_back(std::make_exception_ptr(base::InvalidOperationError(
                "Failed to resolve source value for " + source.source() + ":" + source.key())));
        }
    }
    return resolved;
}

void CharactersPresentableBuffProvider::AddFormatting(const PresentableBuffValues& data,
                                                      LocalizedFormatting& formatting) const {
    for (int i = 0; i < data.values_size(); ++i) {
        auto& field = *formatting.add_fields();
        // Keys count from zero in the order of the values: 5 and 0.2 become "value0" and "value1".
        field.set_key("value" + std::to_string(i));
        field.mutable_value()->set_number_value(data.values(i));
    }
}

}  // namespace heroes
