/*
 * Runs the scripts behind status effects and decides which effects a filter selects. OnAdd creates
 * a script entity for each instance and, if the definition asks for it, one more that all
 * instances on the target share. OnChange and OnTick then only write variables on the instance's
 * entity, from which the script reads its potency and times. OnRemove destroys that entity, and
 * the shared one when no effect of the definition is left.
 */
#include "simulation/fight/effects/StatusEffects.h"

#include "base/Exception.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

using namespace GameMessageConstants;

const StatusEffectDef& StatusEffectData::GetDefinition(const Frame& f) const {
    const StatusEffectDef* definition = f.FindAsset(StatusEffect);
    if (!definition) throw base::InvalidOperationError("No status effect defined for " + Path);
    return *definition;
}

void StatusEffectData::OnAdd(Frame& f, EffectInstanceComponent& instance) const {
    // An effect without a definition skips the base call too and gets no script entity.
    if (!StatusEffect) return;
    const StatusEffectDef& definition = GetDefinition(f);
    EffectData::OnAdd(f, instance);
    // The definition's tags go into the instance's own list, which the script receives below and
    // the filter for running instances searches.
    for (const AssetRef<Tag> tag : definition.Tags.Values) f.Resolve(instance.Tags).Add(tag);

    VariablesService& variables = Variables(f);
    const EntityRef target = instance.Target;
    if (definition.NonStackingScript) {
        const auto scripts =
            f.Resolve(f.Add<StatusEffectScriptsComponent>(target).NonStackingScripts);
        // Only the first instance on a target starts the shared script. Later ones find the key
        // and skip this, so the instigator remains the source of that first instance.
        if (!scripts.Contains(StatusEffect)) {
            const EntityRef script = EntityUtils::Create(f);
            scripts.Add(StatusEffect, script);
            variables.SetVariable(f, script, ARG_StatusEffect_Instigator, instance.Source);
            TrovScriptSystem::InitScript(f, target, script,
                                         TrovGraph::Get(f, definition.NonStackingScript));
        }
    }
    const EntityRef script = EntityUtils::Create(f);
    const std::pair<AssetRef<VariableDef>, TrovVariable> arguments[] = {
        {ARG_StatusEffect_Tags, VariableArray::UnparentedFrom(f, instance.Tags)},
        {ARG_StatusEffect_Potency, instance.WithModifier},
        {ARG_StatusEffect_Duration, instance.Duration / f.UpdateRate()},
        {ARG_StatusEffect_Instigator, instance.Source},
        {ARG_StatusEffect_TimeElapsed, FP(0)},
        {ARG_StatusEffect_TimeRemaining_Pct, FP(1)},
    };
    // The arguments must be set before InitScript, so that the graph finds them when it starts.
    for (const auto& [argument, value] : arguments) {
        variables.SetVariable(f, script, argument, value);
    }
    instance.ScriptEntity = script;
    TrovScriptSystem::InitScript(f, target, script, TrovGraph::Get(f, definition.Script));
}

void StatusEffectData::OnChange(Frame& f, EffectInstanceComponent& instance, FP) const {
    // The entity is absent if the effect has no definition, and there is then nothing to update.
    if (!f.Exists(instance.ScriptEntity)) return;
    Variables(f).SetVariable(f, instance.ScriptEntity, ARG_StatusEffect_Potency,
                             instance.WithModifier);
    Variables(f).SetVariable(f, instance.ScriptEntity, ARG_StatusEffect_Duration,
                             instance.Duration / f.UpdateRate());
}

void StatusEffectData::OnTick(Frame& f, EffectInstanceComponent& instance, FP) const {
    if (!f.Exists(instance.ScriptEntity)) return;
    Variables(f).SetVariable(f, instance.ScriptEntity, ARG_StatusEffect_TimeElapsed,
                             instance.TimeElapsed / f.UpdateRate());
    const FP duration = instance.Duration;
    // The fraction falls from 1 to 0: 45 of 180 updates elapsed gives 0.75. A negative duration
    // has no meaningful fraction and is reported as -1, and the case for 0 avoids a division by
    // zero.
    const FP remaining = duration < 0    ? FP(-1)
                         : duration == 0 ? FP(0)
                                         : 1 - instance.TimeElapsed / duration;
    Variables(f).SetVariable(f, instance.ScriptEntity, ARG_StatusEffect_TimeRemaining_Pct,
                             remaining);
}

EffectStacking StatusEffectData::GetStacking(const Frame& f) const {
    // A stacking key on the effect wins. Otherwise the definition itself is the key, so different
    // effect assets that refer to it stack together. Testing StatusEffect here also keeps
    // GetDefinition from throwing.
    if (Stacking.Key || !StatusEffect) return Stacking;
    const StatusEffectDef& definition = GetDefinition(f);
    return {definition.MaxStacks, StatusEffect, definition.StackingBehavior};
}

void StatusEffectData::OnRemove(Frame& f, EffectInstanceComponent& instance) const {
    if (const auto* scripts = f.TryGet<StatusEffectScriptsComponent>(instance.Target)) {
        const auto running = f.Resolve(scripts->NonStackingScripts);
        const EntityRef* script = running.TryGet(StatusEffect);
        // The shared script outlives single instances and ends only when the count for this
        // definition reaches zero.
        if (script && Effects(f).CountEffects(f, instance.Target, {.SolitaryTarget = StatusEffect},
                                              true) == 0) {
            f.Destroy(*script);
            // If the key stayed, the Contains check in OnAdd would keep the shared script from
            // starting again.
            running.Remove(StatusEffect);
        }
    }
    f.Destroy(instance.ScriptEntity);
}

namespace {

/// `hasTag(tag)` returns whether the status effect has the tag.
template <class HasTag>
bool PassesWith(const StatusEffectFilter& filter, AssetRef<StatusEffectDef> definition,
                HasTag&& hasTag) {
    // Each condition that is set returns at once, so with OneOfEffects and WithAll both filled in,
    // the tags aren't looked at.
    if (filter.SolitaryTarget) return definition == filter.SolitaryTarget;
    if (!filter.OneOfEffects.empty()) {
        return std::ranges::find(filter.OneOfEffects, definition) != filter.OneOfEffects.end();
    }
    if (!filter.WithAny.Values.empty()) return std::ranges::any_of(filter.WithAny.Values, hasTag);
    // This is true for an empty list, so a filter with no condition set passes every status
    // effect.
    return std::ranges::all_of(filter.WithAll.Values, hasTag);
}

}  // namespace

bool StatusEffectFilter::Passes(const Frame& f, const EffectInstanceComponent& instance,
                                AssetRef<StatusEffectDef> definition) const {
    return PassesWith(*this, definition,
                      [&](AssetRef<Tag> tag) { return f.Resolve(instance.Tags).Contains(tag); });
}

bool StatusEffectFilter::Passes(const Frame& f, const StatusEffectData& effect,
                                VariableArrayPtr customTags) const {
    const auto& own = effect.Tags.Values;
    // Nothing has merged the tags yet, so the effect's, the definition's and the custom ones are
    // searched separately. The definition is fetched even if the filter needs no tags, so a
    // missing one throws.
    const auto& defined = effect.GetDefinition(f).Tags.Values;
    return PassesWith(*this, effect.StatusEffect, [&](AssetRef<Tag> tag) {
        return std::ranges::find(own, tag) != own.end() ||
               std::ranges::find(defined, tag) != defined.end() ||
               TagUtils::Contains(f, customTags, tag);
    });
}

}  // namespace simulation
