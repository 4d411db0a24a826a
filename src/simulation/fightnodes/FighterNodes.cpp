/*
 * Lets scripts steer fighters by passing the values of their ports to the fight systems. Action
 * nodes do their work at once and then follow Out, even if the target lacks the component they
 * test for and nothing was done. State nodes start in TryBegin, which puts the node's component on
 * the state entity, or returns false if the node cannot start. HandleUpdate and HandleCleanup
 * later receive that component, and cleanup undoes what TryBegin set up.
 */
#include "simulation/fightnodes/FighterNodes.h"

#include "simulation/core/Log.h"
#include "simulation/fight/combat/ActionSystems.h"
#include "simulation/fight/combat/IntentSystem.h"
#include "simulation/fight/combat/Reactions.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/FreezeSystem.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/statistics/Telemetry.h"

namespace simulation {

void AttackActionNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    const auto type = ctx.GetEnum32<simulation::AttackType>(AttackType);
    const int32_t index = ctx.GetEnum32(AttackIndex);
    if (ctx.F.Has<FighterComponent>(target)) FightingUtils::Attack(ctx.F, target, type, index);
    ctx.Flow(Out);
}

void CustomFighterActionNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    const auto anim = ctx.TryGetAssetRef<AnimString>(Anim);
    // Thrown before the target is tested, so a missing animation is reported even for a target
    // that is no fighter. Out is not followed in this case.
    if (!anim) throw base::InvalidOperationError("Missing Anim or invalid Anim assetRef!");
    if (ctx.F.Has<FighterComponent>(target)) {
        FighterStateContext context;
        context.Context.Custom() = {.AnimName = anim, .EnableRootMotion = EnableRootMotion};
        FightingUtils::SwitchState(ctx.F, target, FightingEntityState::Custom, context);
    }
    ctx.Flow(Out);
}

void SwitchStateActionNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    if (const auto* machine = ctx.F.TryGet<FighterStateMachineComponent>(target)) {
        // Hands the machine's current context on to the new state, whereas CustomFighterActionNode
        // builds a fresh one.
        FightingUtils::SwitchState(ctx.F, target, State, FighterStateContext(machine->Context));
    }
    ctx.Flow(Out);
}

void SwitchSidesActionNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    FightingUtils::SwitchSides(ctx.F, target, ctx.GetBool(SwitchSides));
    ctx.Flow(Out);
}

void TeleportEntityActionNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    FightingUtils::TeleportToPosition(ctx.F, target, ctx.GetVector(Position));
    ctx.Flow(Out);
}

void ResetComboSequenceActionNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    if (ctx.F.Has<FighterComponent>(target)) {
        FightingUtils::ResetComboSequence(ctx.F, target);
        FightingUtils::ResetAirComboSequence(ctx.F, target);
    }
    ctx.Flow(Out);
}

// The members of this template are defined here and not in the header, so they are instantiated
// only for the parents used in this file. A new parent that is used elsewhere needs an explicit
// instantiation here.
template <class Parent>
EntityRef IntentNodeOf<Parent>::GetTarget(ExecutionContext& ctx) const {
    return ctx.TryGetEntity(Target).value_or(ctx.ScriptOwner);
}

template <class Parent>
void IntentNodeOf<Parent>::PressBlock(ExecutionContext& ctx) const {
    // The press is stamped on the fighter itself, while Claim sets the intent on the fighter's
    // team entity.
    const EntityRef target = GetTarget(ctx);
    if (!ctx.F.template Has<TeamMember>(target)) {
        Log::Error(std::string(this->Class().Name) + ": Setting Intent to invalid entity " +
                   base::TextOf(target));
    } else if (ctx.GetEnum32<IntentType>(Intent) == IntentType::Block) {
        FightingUtils::TryStampBlockPress(ctx.F, target);
    }
}

template <class Parent>
void IntentNodeOf<Parent>::Claim(ExecutionContext& ctx) const {
    const auto* member = ctx.F.template TryGet<TeamMember>(GetTarget(ctx));
    // Returns silently because PressBlock, which both kinds of intent node also call, logs the
    // error for a target without a team.
    if (!member) return;
    IntentSystem::SetIntent(ctx.F, member->TeamEntity, ctx.GetEnum32<IntentType>(Intent),
                            ctx.TryGetEnum32(SpecialIndex).value_or(0), Priority);
}

void SetIntentActionNode::Execute(ExecutionContext& ctx) const {
    Claim(ctx);
    PressBlock(ctx);
    ctx.Flow(Out);
}

bool SetIntentStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    ctx.F.Add<SetIntentStateNodeComponent>(stateEntity);
    // Stamped once at the start, while HandleUpdate repeats only the claim. A held block therefore
    // counts as one press and not as a new one in every tick, and an invalid target is logged
    // once.
    PressBlock(ctx);
    return true;
}

void SetIntentStateNode::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                      SetIntentStateNodeComponent&) const {
    Claim(ctx);
}

void DisableFighterInputNode::Execute(ExecutionContext& ctx) const {
    // Unlike the intent nodes, this one does not fall back to the script's owner: without a
    // target, nothing is blocked.
    if (const EntityRef target = ctx.TryGetEntity(Target).value_or(EntityRef())) {
        BitSet32 blocked;
        for (int intent = 0; intent < blocked.Length; ++intent) {
            const bool isListed =
                std::ranges::find(Filters, static_cast<IntentType>(intent)) != Filters.end();
            // FilterOnly blocks the listed intents, and any other type blocks all but the listed
            // ones. If Filters holds the values 1 and 3, FilterOnly sets bits 1 and 3, and
            // otherwise every bit except these is set. With an empty list, FilterOnly blocks
            // nothing, which lifts an earlier block because the component is replaced.
            if (isListed == (Type == DisableFighterInputType::FilterOnly)) blocked.Set(intent);
        }
        ctx.F.Set(target, FilterIntentComponent{blocked});
    }
    ctx.Flow(Out);
}

bool ActionSlotOverrideNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    Frame& f = ctx.F;
    const EntityRef target = ctx.GetEntity(Target);
    const auto action = ctx.GetEnum32<ActionType>(Action);
    const auto replacement = ctx.TryGetEnum32<ActionType>(OverrideAction);
    // Tested before anything is changed, so a failed start leaves no override behind.
    if (!replacement || !f.Has<ActionsOverrideComponent>(target)) return false;
    const ActionSlot slot{*replacement, ctx.TryGetEnum32(OverrideIndex).value_or(0)};
    if (const auto index = ctx.TryGetEnum32(ActionIndex)) {
        ActionsOverrideSystem::OverrideAction(f, target, {action, *index}, slot);
    } else {
        ActionsOverrideSystem::OverrideAction(f, target, action, slot);
    }
    f.Add<ActiveActionSlotOverrideNodeComponent>(stateEntity);
    return true;
}

void ActionSlotOverrideNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                           ActiveActionSlotOverrideNodeComponent&) const {
    // The ports are read again instead of being remembered, so Target, Action and ActionIndex must
    // still yield what they did in TryBegin. The same choice between one slot and the whole action
    // type has to be made here, or the wrong entry is cleared.
    const EntityRef target = ctx.GetEntity(Target);
    const auto action = ctx.GetEnum32<ActionType>(Action);
    if (const auto index = ctx.TryGetEnum32(ActionIndex)) {
        ActionsOverrideSystem::ClearAction(ctx.F, target, ActionSlot{action, *index});
    } else {
        ActionsOverrideSystem::ClearAction(ctx.F, target, action);
    }
}

bool ChargeUpAttackStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    const EntityRef target = ctx.GetEntity(Target);
    if (!ctx.F.Has<FighterComponent>(target) ||
        !FightingUtils::ChargeAttack(ctx.F, target, AttackType::ChargeUpAction, 0)) {
        return false;
    }
    // Remembers the target, so that updates follow the fighter who began to charge even if the
    // port later yields another one.
    ctx.F.Set(stateEntity, ActiveChargeUpAttackStateNodeComponent{target});
    return true;
}

void ChargeUpAttackStateNode::HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                                           ActiveChargeUpAttackStateNodeComponent& state) const {
    const EntityRef target = state.Target;
    if (!ctx.F.Has<FighterComponent>(target)) return HandleAbort(ctx, stateEntity);
    if (!FightingUtils::IsChargingAttack(ctx.F, target)) {
        ShutdownRecursive(ctx, StateShutdownReason::Ended);
    } else if (!ctx.TryGetBool(StayInIdle).value_or(true)) {
        // StayInIdle is read in each update, so a script can release the attack in the middle of
        // the charge; without a value, the fighter keeps charging. The release does not end the
        // node here. A later update does so once the fighter has stopped charging.
        FightingUtils::ReleaseAttack(ctx.F, target, AttackType::ChargeUpAction, 0);
    }
}

void FreezeSettings::Freeze(ExecutionContext& ctx, FP duration) const {
    const EntityRef target = ctx.TryGetEntity(Target).value_or(ctx.ScriptOwner);
    // The target matters only to the two types that spare somebody; Global ignores it.
    switch (Type) {
        case ApplyFreezeActionType::Global:
            return FreezeSystem::ApplyGlobalFreeze(ctx.F, duration);
        case ApplyFreezeActionType::ExceptTarget:
            return FreezeSystem::ApplyGlobalFreezeExceptOwner(ctx.F, duration, target);
        case ApplyFreezeActionType::ExceptTargetTeamFighters:
            return FreezeSystem::ApplyGlobalFreezeExceptOwnerFighters(ctx.F, duration, target);
    }
}

void ApplyFreezeActionNode::Execute(ExecutionContext& ctx) const {
    Freeze(ctx, ctx.GetFP(DurationFrames));
    ctx.Flow(Out);
}

bool ApplyFreezeStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    ctx.F.Add<ActiveFreezeStateNodeComponent>(stateEntity);
    // This freeze has no duration of its own and lasts until HandleCleanup resets it.
    Freeze(ctx, FightingConstants::kIndefinitely);
    return true;
}

void ApplyFreezeStateNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                         ActiveFreezeStateNodeComponent&) const {
    FreezeSystem::ResetAll(ctx.F);
}

void TriggerReactionActionNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    ReactionsSystem::AddReaction(ctx.F, target, Reaction, ctx.GetFP(Duration));
    ctx.Flow(Out);
}

void SetSpecialDamageNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    const AssetGuid special = ctx.GetValue(Special).GetAsset();
    const FP value = ctx.GetFP(DamagePercent);
    if (auto* specials = ctx.F.TryGet<SpecialsComponent>(target)) {
        // Two separate tests, so a special that occupies both slots is updated in both. If it is
        // in neither, nothing changes.
        if (specials->Special1.Id == special) specials->Special1DamagePercent = value;
        if (specials->Special2.Id == special) specials->Special2DamagePercent = value;
    }
    ctx.Flow(Out);
}

void UpdateTelemetryNode::Execute(ExecutionContext& ctx) const {
    const EntityRef target = ctx.GetEntity(Target);
    // Every mode other than Sum keeps the maximum: amounts of 3 and then 5 give 8 with Sum and 5
    // otherwise. Both functions must keep the same signature, because one pointer stands for
    // either.
    const auto update = AggregationMode == TelemetryAggregationMode::Sum
                            ? &TelemetryUtils::IncrementStat
                            : &TelemetryUtils::MaxStat;
    update(ctx.F, target, Stat, ctx.GetFP(Amount), Propagate);
    ctx.Flow(Out);
}

}  // namespace simulation
