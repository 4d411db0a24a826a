/*
 * Resolves buffs that carry variables and registers their providers. Resolve() turns the curve of
 * each variable into a fixed number and collects failures, and AddFormatting() lists the variables
 * of a payload as pairs of key and value. Init() needs the buffs manager to exist already; Shut()
 * removes the same two registrations.
 */
#include "simulation/schemas/VisualScriptsManager.h"

#include "platform/assets/Fixed.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"

namespace simulation {

using lattix::assets::visual_scripts::common::VisualScriptVariable;
using zek::assets::localization::common::LocalizedFormatting;

namespace {

/// Evaluates the curve and limits the result to the bounds that are set.
base::FP Evaluate(const platform::BuffTemplateResolutionContext& context,
                  const lattix::assets::visual_scripts::common::VisualScriptCurve& curve) {
    // Resolve() catches this error, so a missing curve affects only its own variable.
    if (!curve.has_curve()) {
        throw base::InvalidOperationError(
            "Visual script variable is a curve but has no curve data");
    }
    base::FP value = platform::ResolveCurve(context, curve.curve());
    if (curve.has_max()) value = Min(value, ToFP(curve.max()));
    // The minimum is applied last, so it wins if the bounds contradict each other: with a maximum
    // of 2 and a minimum of 5, 3 becomes 2 and then 5.
    if (curve.has_min()) value = Max(value, ToFP(curve.min()));
    return value;
}

void AddField(const VisualScriptVariable& variable, LocalizedFormatting& formatting) {
    auto& field = *formatting.add_fields();
    field.set_key(variable.q_asset().guid());
    google::protobuf::Value& value = *field.mutable_value();
    switch (variable.value_case()) {
        case VisualScriptVariable::kBoolValue:
            value.set_bool_value(variable.bool_value());
            break;
        case VisualScriptVariable::kFixedValue:
            value.set_number_value(AsFloat(variable.fixed_value()));
            break;
        case VisualScriptVariable::kStringValue:
            value.set_string_value(variable.string_value());
            break;
        // A curve that couldn't be evaluated ends up here: its field keeps the key, but the value
        // stays unset.
        default:
            break;
    }
}

constexpr char kScripts[] = "lattix:visual_script";
constexpr char kVariables[] = "lattix:variables";

}  // namespace

template <class Payload>
Payload VariablesBuffProvider<Payload>::Resolve(
    const platform::BuffTemplateResolutionContext& context, const Payload& data,
    std::vector<std::exception_ptr>& errors) const {
    Payload resolved = data;
    for (VisualScriptVariable& variable : *resolved.mutable_variables()) {
        if (!variable.has_curve_value()) continue;
        try {
            // Evaluated before mutable_fixed_value() changes the variable, so a curve that throws
            // leaves it as it was.
            const base::FP value = Evaluate(context, variable.curve_value());
            *variable.mutable_fixed_value() = zek::assets::fixedpoint::common::ToFixed(value);
        } catch (...) {
            errors.push_back(std::current_exception());
        }
    }
    return resolved;
}

template <class Payload>
void VariablesBuffProvider<Payload>::AddFormatting(const Payload& data,
                                                   LocalizedFormatting& formatting) const {
    for (const VisualScriptVariable& variable : data.variables()) AddField(variable, formatting);
}

// The member functions are defined in this source file, so each payload type used elsewhere has to
// be instantiated here, or linking fails.
template class VariablesBuffProvider<lattix::assets::visual_scripts::common::VisualScriptInsance>;
template class VariablesBuffProvider<
    lattix::assets::visual_scripts::common::LattixVariablesInstance>;

void VisualScriptsManager::Init() {
    auto& buffs = Root().MustGetManagerOfType<platform::BuffsManager>();
    const auto add = [&buffs](const char* type, auto provider) {
        // The error is returned rather than thrown, so it is rethrown to make Init() fail.
        if (const auto error = buffs.TryRegisterBuffProvider(type, std::move(provider))) {
            std::rethrow_exception(error);
        }
    };
    add(kScripts, std::make_shared<VisualScriptBuffProvider>());
    add(kVariables, std::make_shared<LattixVariablesBuffProvider>());
}

base::Task<> VisualScriptsManager::Shut() {
    // Unlike in Init(), the buffs manager may be missing here, and then there is nothing to
    // unregister.
    if (auto* const buffs = Root().GetManagerOfType<platform::BuffsManager>()) {
        buffs->TryUnregisterBuffProvider(kScripts);
        buffs->TryUnregisterBuffProvider(kVariables);
    }
    co_return;
}

}  // namespace simulation
