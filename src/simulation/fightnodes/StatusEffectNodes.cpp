/*
 * Pauses status effects, grants immunity to them, and computes values from them for scripts. The
 * state nodes undo in `HandleCleanup` what `TryBegin` did: one keeps a global count, the other an
 * entry in the target's immunity list, which `ApplyStatusEffectActionNode::IsImmune` reads when an
 * effect is about to be applied. The value nodes compute their output from the entity's current
 * effects or from an asset of defaults. Effect instances count time in frames, so durations read
 * from them are divided by the update rate.
 */
#include "simulation/fightnodes/StatusEffectNodes.h"

#include "base/CompositeFormat.h"
#include "simulation/scripts/runtime/Listeners.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

bool PauseStatusEffectsStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    ctx.F.Add<ActivePauseStatusEffectsStateNodeComponent>(stateEntity);
    // A count instead of a flag lets these nodes overlap: with two active it is 2, and the end of
    // one leaves 1. Each increment needs the decrement in `HandleCleanup`.
    ++ctx.F.Globals().PauseStatusEffectsCount;
    return true;
}

void PauseStatusEffectsStateNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                                ActivePauseStatusEffectsStateNodeComponent&) const {
    --ctx.F.Globals().PauseStatusEffectsCount;
}

// Gives an empty variable if the input has no value, which makes `IsImmune` fall back to `Filter`.
// An array result belongs to this node, which destroys its container when the filter changes or
// the node ends.
TrovVariable StatusEffectImmunityStateNode::GetDynamicFilter(ExecutionContext& ctx,
                                                             EntityRef stateEntity) const {
    const auto value = ctx.TryGetValue(DynamicFilter);
    return value ? Variables(ctx.F).HandlePointerVariables(ctx.F, stateEntity, *value)
                 : TrovVariable();
}

bool StatusEffectImmunityStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    Frame& f = ctx.F;
    const EntityRef target = ctx.GetEntity(Target);
    if (!f.Exists(target)) return false;
    const TrovVariable filter = GetDynamicFilter(ctx, stateEntity);
    // The key is the state entity, so several nodes can protect one target and each removes just
    // its own entry. The graph and node ID lead `IsImmune` back to `Filter`.
    f.Resolve(f.Add<StatusEffectImmunitiesComponent>(target).Immunities)
        .Add(stateEntity, {.Graph = &ctx.Graph, .NodeID = ID});
    // `IsImmune` gets this component through the key of the entry above, so the entry must not
    // outlive it.
    f.Set(stateEntity, ActiveStatusEffectImmunityStateNodeComponent{target, filter});
    return true;
}

void StatusEffectImmunityStateNode::OnDynamicFilterChanged(ExecutionContext& ctx,
                                                           EntityRef stateEntity) const {
    auto& state = ctx.F.Get<ActiveStatusEffectImmunityStateNodeComponent>(stateEntity);
    // The old array is destroyed only after the new filter is stored, so the state never refers to
    // a destroyed container.
    const TrovVariable old = state.DynamicFilter;
    state.DynamicFilter = GetDynamicFilter(ctx, stateEntity);
    if (old.Type == VariableType::ArrayPtr) ctx.F.Destroy(old.GetPointer().ContainerEntity);
}

void StatusEffectImmunityStateNode::HandleCleanup(
    ExecutionContext& ctx, EntityRef stateEntity,
    ActiveStatusEffectImmunityStateNodeComponent& state) const {
    // The target may have lost the component by now. The filter's array is destroyed in either
    // case.
    const auto* immunities = ctx.F.TryGet<StatusEffectImmunitiesComponent>(state.Target);
    if (immunities) ctx.F.Resolve(immunities->Immunities).Remove(stateEntity);
    if (state.DynamicFilter.Type == VariableType::ArrayPtr) {
        ctx.F.Destroy(state.DynamicFilter.GetPointer().ContainerEntity);
    }
}

void StatusEffectValueNode::GenerateListeners(ExecutionContext& ctx,
                                              const ListenerGenerationData& data) const {
    data.GenerateStatusEffectListener(ctx, *this, ctx.GetEntity(Entity));
}

TrovVariable CountStatusEffectsNode::GetOutput(ExecutionContext& ctx) const {
    // Two instances of one effect count as 1, or as 2 with `CountStacks`.
    return FP(Effects(ctx.F).CountEffects(ctx.F, ctx.GetEntity(Entity), Filter, CountStacks));
}

FP GetStatusEffectInfoNode::GetInfo(const Frame& f, const EffectInstanceComponent& instance) const {
    const FP duration = instance.Duration;
    switch (InfoType) {
        case StatusEffectInfoType::OriginalDuration:
            return instance.OriginalDuration / f.UpdateRate();
        case StatusEffectInfoType::OriginalPotency:
            return instance.WithModifier;
        case StatusEffectInfoType::RemainingDuration:
            return (duration - instance.TimeElapsed) / f.UpdateRate();
        case StatusEffectInfoType::RemainingPotency:
            // A negative duration gives no share that could have elapsed, so the potency stays
            // whole. Zero is handled apart because the formula below divides by the duration.
            if (duration < 0) return instance.WithModifier;
            if (duration == 0) return 0;
            // Falls linearly: a potency of 8 after 30 of 120 frames is (1 - 0.25) * 8 = 6.
            return (1 - instance.TimeElapsed / duration) * instance.WithModifier;
    }
    return 0;
}

TrovVariable GetStatusEffectInfoNode::GetOutput(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const EntityRef entity = ctx.GetEntity(Entity);
    f.Get<EffectComponent>(entity);  // throws if it has none
    // Stays 0 if no effect passes the filter. For durations of 1 and 2 s, `Sum` gives 3 and `Max`
    // gives 2.
    FP total;
    ForEachStatusEffect(
        f, entity, Filter, [&](const EffectInstanceComponent& instance, const auto&) {
            const FP value = GetInfo(f, instance);
            total = AggregationMode == StatusEffectAggregationMode::Sum ? total + value
                                                                        : Max(total, value);
        });
    return total;
}

const StatusEffectDefaults& StatusEffectDefaultsNode::GetDefaults(const Frame& f) const {
    const StatusEffectDefaults* defaults = f.FindAsset(StatusEffect);
    if (!defaults) throw base::InvalidOperationError("No defaults " + StatusEffect.ToString());
    return *defaults;
}

void StatusEffectDefaultsNode::Initialize(ExecutionContext& ctx) const {
    if (OpType != StatusEffectDefaultOpType::Potency) return;
    // The tags are kept in the node's data store, where `GetOutput` finds them. A potency that
    // depends on a stat therefore needs this call first.
    const VariableArrayPtr tags = GetDefaults(ctx.F).DamageTypeTags.Load(ctx.F, ctx.ScriptEntity);
    ctx.SetDataStoreEntity(*this, tags.ContainerEntity);
}

TrovVariable StatusEffectDefaultsNode::GetOutput(ExecutionContext& ctx) const {
    const StatusEffectDefaults& defaults = GetDefaults(ctx.F);
    switch (OpType) {
        case StatusEffectDefaultOpType::Duration:
            return defaults.Duration;
        case StatusEffectDefaultOpType::Potency:
            // Without a stat, the multiplier itself is the potency. With one, a multiplier of 0.5
            // and an accumulated stat of 200 give 100.
            if (!defaults.Stat) return defaults.PotencyMultiplier;
            return defaults.PotencyMultiplier *
                   DamageTypeVariable::AccumulateStatForDamageTags(
                       ctx.F, ctx.GetEntity(Entity), defaults.Stat,
                       VariableArrayPtr{ctx.GetDataStoreEntity(*this)});
    }
    throw base::InvalidOperationError(base::CompositeFormat(
        "Invalid OpType {0} in StatusEffectDefaultsNode", base::TextOf(OpType)));
}

}  // namespace simulation
