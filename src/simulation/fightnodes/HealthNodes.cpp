/*
 * Implements script nodes that change health directly or alter how later damage and healing turn
 * out. The nodes are const, so what belongs to one run is kept in a component on the state entity,
 * filled by TryBegin and released by HandleCleanup. ModifyHealthNode does its work in updates:
 * HandleUpdate counts down the duration, Tick works out how many changes a target is due, and
 * Apply carries each one out. The other two do nothing per update and only maintain data that
 * takes effect when a hit or heal happens, with handlers that adjust it when an input changes.
 */
#include "simulation/fightnodes/HealthNodes.h"

#include "simulation/fight/combat/Health.h"
#include "simulation/fight/effects/CombatMods.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/TagConstants.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

// Only prepares the state; health first changes in HandleUpdate. The number of ticks is fixed
// here, although the duration input is read again in each update.
bool ModifyHealthNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    Frame& f = ctx.F;
    const FP duration = ctx.GetFP(Duration);
    auto& state = f.Add<State>(stateEntity);
    state.TimeRemaining = duration;
    // The loaded tags live in a container entity that belongs to this run, which is why
    // HandleCleanup destroys it.
    state.HealthTags = HealthTags.Load(f, ctx.ScriptEntity);
    state.AllowCrits = TagUtils::Contains(f, state.HealthTags, TagConstants::Tag_Allow_Crit);
    // A duration of 3 with a period of 1 allows 3 changes. A duration of 0.5 rounds down to 0 and
    // is raised to 1, so a short node still has its effect once. Looping nodes have no limit, and
    // Tick skips the cap for them.
    state.TotalTicks = IsLooping ? -1 : std::max(1, FloorToInt(duration / UpdatePeriod));
    // Taken once at the start, so later ticks still count towards this attack even if the owner
    // has moved on to another.
    const auto attack = FightingUtils::TryGetCurrentAttackAbility(f, ctx.ScriptOwner);
    if (IsAttack && attack) {
        state.AttackType = attack->Type;
        state.AblityInstanceID = attack->InstanceID;
    }
    return true;
}

void ModifyHealthNode::HandleCleanup(ExecutionContext& ctx, EntityRef, State& state) const {
    ctx.F.Destroy(state.HealthTags.ContainerEntity);
}

void ModifyHealthNode::HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                                    State& state) const {
    Frame& f = ctx.F;
    // Below zero means finished, for a node that stays active afterwards. Zero itself must pass,
    // because a node with no duration starts there and still has its one change to make.
    if (!IsLooping && state.TimeRemaining < 0) return;
    const FP duration = ctx.GetFP(Duration);
    // A node whose duration is no longer than its period carries on during a pause. The others
    // return before the countdown, so the pause does not use up their time. Dropping the timing
    // data makes each target start afresh afterwards, and the part of a period that had already
    // passed is lost.
    if (duration > UpdatePeriod && f.Globals().PauseStatusEffectsCount > 0 && !IgnorePauses) {
        f.Free(state.SyncedTimingData);
        f.Allocate(state.SyncedTimingData);
        return;
    }
    state.TimeRemaining -= f.DeltaTime();
    const TrovVariable target = ctx.GetValue(Target);
    if (target.Type == VariableType::ArrayPtr) {
        // Each fighter receives the full amount; it is not divided among them. Array entries that
        // are not fighters are skipped.
        for (const TrovVariable& each : VariableArray::Resolve(f, target.GetPointer())) {
            const EntityRef fighter = each.GetEntity();
            if (f.Has<FighterComponent>(fighter)) Tick(ctx, stateEntity, fighter, duration);
        }
    } else {
        Tick(ctx, stateEntity, target.GetEntity(), duration);
    }
    // Whether the node is still active must be checked before the state is read, since handlers
    // reached through Tick may have ended it.
    if (IsLooping || !IsActive(f, stateEntity) || state.TimeRemaining > 0) return;
    // Set before the flow runs and needed even if the time is exactly zero: otherwise the next
    // update would pass the check at the top and fire OnFinished again.
    state.TimeRemaining = -1;
    ctx.Flow(OnFinished);
    if (FinishStateAfterModification) ShutdownRecursive(ctx, StateShutdownReason::Ended);
}

void ModifyHealthNode::Tick(ExecutionContext& ctx, EntityRef stateEntity, EntityRef target,
                            FP duration) const {
    Frame& f = ctx.F;
    // Looked up anew for each target, because a change to an earlier one may have ended the node.
    const State* found = f.TryGet<State>(stateEntity);
    if (!found || !f.Exists(target) || f.Has<IsDeadComponent>(target)) return;
    // A copy, since the handlers that run during Apply may remove the original.
    const State state = *found;
    const bool isOverTime = IsOverTime(duration);
    ModifyHealthTimeData time;
    // Without steps, one change is due from the first update on. Once it is counted as completed,
    // later updates find nothing left to do.
    int32_t due = 1;
    FP amount = ctx.GetFP(TotalAmount);
    const auto progress = f.Resolve(state.SyncedTimingData);
    const ModifyHealthTimeData* known = progress.TryGet(target);
    if (known) time = *known;
    if (isOverTime) {
        // The timer sits on the target, so nodes that change the same fighter read the same clock.
        // That is what makes their ticks coincide.
        auto& clock = f.Add<ModifyHealthSyncedTimerComponent>(target);
        clock.DoDelete = false;
        if (!known) time.SyncedStartTime = clock.TimeElapsed;
        // The timer only advances at the end of the tick. Include this tick, or the last change
        // would come too late.
        const FP now = clock.TimeElapsed + f.DeltaTime();
        // Counts the period boundaries crossed, not the time since this node joined. With a period
        // of 1, a node that joins at 0.3 is due its first change at 1.0, after only 0.7 seconds.
        due = FloorToInt(now / UpdatePeriod) - FloorToInt(time.SyncedStartTime / UpdatePeriod);
        // 60 over 3 seconds with a period of 1 becomes 20 per step. The divisor is at least 1,
        // because IsOverTime requires the period to fit into the duration.
        amount /= Floor(duration / UpdatePeriod);
    }
    if (!IsLooping) due = std::min(due, state.TotalTicks);
    // Usually 0 or 1. The lower bound matters if the duration input shrinks and fewer changes are
    // due than were already made.
    const int32_t count = std::max(0, due - time.TicksCompleted);
    // Progress is stored before the changes are applied, as the node may be gone after them.
    time.TicksCompleted += count;
    progress.Set(target, time);
    // The handlers of the damage and healing signals may end this node.
    for (int32_t i = 0; i < count && IsActive(f, stateEntity); ++i) {
        Apply(ctx, state, target, amount, isOverTime);
    }
}

void ModifyHealthNode::Apply(ExecutionContext& ctx, const State& state, EntityRef target, FP amount,
                             bool isOverTime) const {
    Frame& f = ctx.F;
    VariablesService& variables = Variables(f);
    const EntityRef instigator = ctx.GetEntity(Instigator);
    const VariableArrayPtr tags = state.HealthTags;
    if (!IgnoreAbilityDamage) {
        // The stat is a percentage, so 150 turns 20 into 30. It scales healing too, because the
        // branch comes later.
        amount *= variables.GetFloat(f, instigator, VariableConstants::Stat_AbilityDamage) / 100;
    }
    if (CalculationType == HealthCalculationType::MultiplyStat && Stat) {
        amount *= DamageTypeVariable::AccumulateStatForDamageTags(f, instigator, Stat, tags);
    }
    if (ModificationType == HealthModificationType::Damage) {
        HitResult result{.Attacker = instigator, .AttackSource = instigator, .Defender = target};
        result.AttackType = state.AttackType;
        result.AbilityInstanceID = state.AblityInstanceID;
        result.Damage = amount;
        result.Flags = HitResultFlags::Hit;
        if (isOverTime) result.Flags |= HitResultFlags::DamageOverTime;
        const DamageBreakdown breakdown =
            FighterVariableUtils::Damage(f, target, result, state.AllowCrits, tags);
        // Reports result.Damage instead of amount, since Damage writes the final value back after
        // modifiers.
        f.Signal(&IOnModifyHealthTicked::ModifyHealthTicked, instigator, target, result.Damage,
                 ModificationType, AssetRef<TrovGraph>(&ctx.Graph), tags, breakdown);
    } else {
        FighterVariableUtils::Heal(f, instigator, target, amount,
                                   ModificationType == HealthModificationType::TrueHeal, isOverTime,
                                   tags);
    }
    // The script event carries the amount as scaled above, before Damage or Heal adjusted it.
    PostEvent(ctx, "ExecuteEvent", amount);
}

bool WhiteHealthGainStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    const TrovVariable tags = ctx.TryGetValue(DamageType).value_or(TrovVariable());
    ctx.F.Set(stateEntity, ActiveWhiteHealthGainStateNodeComponent{
                               .Target = ctx.GetEntity(Target),
                               .Multiplier = ctx.GetFP(Multiplier),
                               .DamageTypeTags = Variables(ctx.F).HandlePointerVariables(
                                   ctx.F, stateEntity, tags)});
    return true;
}

void WhiteHealthGainStateNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                             ActiveWhiteHealthGainStateNodeComponent& state) const {
    // Only an array has a container to destroy; a single tag or none at all leaves nothing to
    // release.
    if (state.DamageTypeTags.Type != VariableType::ArrayPtr) return;
    ctx.F.Destroy(state.DamageTypeTags.GetPointer().ContainerEntity);
}

void WhiteHealthGainStateNode::OnTargetChanged(ExecutionContext& ctx, EntityRef stateEntity) const {
    ctx.F.Get<ActiveWhiteHealthGainStateNodeComponent>(stateEntity).Target = ctx.GetEntity(Target);
}

void WhiteHealthGainStateNode::OnMultiplierChanged(ExecutionContext& ctx,
                                                   EntityRef stateEntity) const {
    ctx.F.Get<ActiveWhiteHealthGainStateNodeComponent>(stateEntity).Multiplier =
        ctx.GetFP(Multiplier);
}

namespace {

/// Removes the modifier immediately, without ending the node that created it: the entity exists
/// until the current system is done, and by then the node may have begun again.
void RemoveModifier(Frame& f, EntityRef modifier) {
    f.Remove<CombatModNodeSourceComponent>(modifier);
    f.Remove<CombatModComponent>(modifier);
    f.Destroy(modifier);
}

}  // namespace

bool CombatModStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    constexpr int32_t kUnlimited = -1;
    // A missing input means unlimited uses, whereas an explicit 0 keeps the node from starting at
    // all.
    const int32_t uses = ctx.TryGetEnum32(MaxUsages).value_or(kUnlimited);
    if (uses == 0 || !ctx.F.Exists(ctx.GetEntity(Target))) return false;
    AddModifier(ctx, stateEntity, uses);
    return true;
}

// Shared by the start and by a change of target, which passes on the uses that are left. Amounts
// without an input default to 0, 1 and 0, which leave a hit as it was.
void CombatModStateNode::AddModifier(ExecutionContext& ctx, EntityRef stateEntity,
                                     int32_t remainingUses) const {
    const EntityRef modifier = CombatModUtils::AddCombatMod(
        ctx.F, ctx.GetEntity(Target),
        {.Type = ModifierType,
         .AdditiveScaleAmount = ctx.TryGetFP(AdditiveAmount).value_or(FP(0)),
         .MultiplicativeScaleAmount = ctx.TryGetFP(MultiplicativeAmount).value_or(FP(1)),
         .FlatBonusAmount = ctx.TryGetFP(FlatAmount).value_or(FP(0)),
         .RemainingUses = remainingUses,
         .ContributionVar = ContributionVar,
         .TagFilter = TagFilter});
    // Records which node made the modifier, so that the node can be ended when the uses run out.
    ctx.F.Set(modifier, CombatModNodeSourceComponent{.Graph = &ctx.Graph,
                                                     .NodeID = ID,
                                                     .ScriptOwner = ctx.ScriptOwner,
                                                     .ScriptEntity = ctx.ScriptEntity});
    ctx.F.Set(stateEntity, ActiveCombatModStateNodeComponent{modifier});
}

void CombatModStateNode::OnTargetChanged(ExecutionContext& ctx, EntityRef stateEntity) const {
    const EntityRef old = ctx.F.Get<ActiveCombatModStateNodeComponent>(stateEntity).ModifierEntity;
    // Must be read before the modifier is removed. With 3 uses of which 1 is spent, the new target
    // gets a modifier with 2.
    const int32_t uses = ctx.F.Get<CombatModComponent>(old).Mod.RemainingUses;
    if (uses == 0) return;  // the modifier is about to end this node
    RemoveModifier(ctx.F, old);
    AddModifier(ctx, stateEntity, uses);
}

void CombatModStateNode::OnAdditiveAmountChanged(ExecutionContext& ctx,
                                                 EntityRef stateEntity) const {
    // Writes into the existing modifier, so the next hit uses the new amount and the remaining
    // uses are kept.
    const auto& state = ctx.F.Get<ActiveCombatModStateNodeComponent>(stateEntity);
    ctx.F.Get<CombatModComponent>(state.ModifierEntity).Mod.AdditiveScaleAmount =
        ctx.GetFP(AdditiveAmount);
}

void CombatModStateNode::OnMultiplicativeAmountChanged(ExecutionContext& ctx,
                                                       EntityRef stateEntity) const {
    const auto& state = ctx.F.Get<ActiveCombatModStateNodeComponent>(stateEntity);
    ctx.F.Get<CombatModComponent>(state.ModifierEntity).Mod.MultiplicativeScaleAmount =
        ctx.GetFP(MultiplicativeAmount);
}

void CombatModStateNode::OnFlatAmountChanged(ExecutionContext& ctx, EntityRef stateEntity) const {
    const auto& state = ctx.F.Get<ActiveCombatModStateNodeComponent>(stateEntity);
    ctx.F.Get<CombatModComponent>(state.ModifierEntity).Mod.FlatBonusAmount = ctx.GetFP(FlatAmount);
}

void CombatModStateNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                       ActiveCombatModStateNodeComponent& state) const {
    // The state names the current modifier, which after a change of target is not the one made in
    // TryBegin.
    RemoveModifier(ctx.F, state.ModifierEntity);
}

}  // namespace simulation
