/*
 * Keeps derived fighter data current through signals, and handles the timing of tag-ins. A new
 * fighter gets its collider, fresh combos and animation overrides. A completed move then yields
 * vertical speed, airborne and falling flags and a landing time for the movement component, while
 * distance and airborne state are published as variables. The tag-in cooldown is a variable on the
 * team entity, set when the fight starts and then counted down. A queued tag-in special is a
 * component on the team, mirrored in a variable by its add and remove signals.
 */
#include "simulation/fight/fighters/FighterSystem.h"

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

/// The animations that content can replace through variables.
constexpr std::pair<AssetRef<AnimString>, AssetRef<VariableDef>> kAnimOverrides[] = {
    {AnimConstants::attack_throw, VariableConstants::Anim_Attack_Throw},
    {AnimConstants::attack_throw_fail, VariableConstants::Anim_Attack_Throw_Fail},
    {AnimConstants::attack_throw_miss, VariableConstants::Anim_Attack_Throw_Miss},
    {AnimConstants::attack_launcher, VariableConstants::Anim_Attack_Launcher},
    {AnimConstants::attack_light_1, VariableConstants::Anim_Attack_Light_1},
    {AnimConstants::attack_light_2, VariableConstants::Anim_Attack_Light_2},
    {AnimConstants::attack_light_3, VariableConstants::Anim_Attack_Light_3},
    {AnimConstants::attack_light_4, VariableConstants::Anim_Attack_Light_4},
    {AnimConstants::attack_medium_1, VariableConstants::Anim_Attack_Medium_1},
    {AnimConstants::attack_medium_2, VariableConstants::Anim_Attack_Medium_2},
    {AnimConstants::attack_special_intro_1, VariableConstants::Anim_Attack_Special_Intro_1},
    {AnimConstants::attack_special_1, VariableConstants::Anim_Attack_Special_1},
    {AnimConstants::attack_special_intro_2, VariableConstants::Anim_Attack_Special_Intro_2},
    {AnimConstants::attack_special_2, VariableConstants::Anim_Attack_Special_2},
    {AnimConstants::tag_in_defensive, VariableConstants::Anim_Tag_In_Defensive},
    {AnimConstants::tag_out, VariableConstants::Anim_Tag_Out},
    {AnimConstants::idle, VariableConstants::Anim_Idle},
    {AnimConstants::run, VariableConstants::Anim_Run},
};

/// Returns the seconds until an entity that falls from `height` with `speed` lands.
FP GetTimeUntilLanding(FP height, FP speed, FP deceleration) {
    // Solves height + speed * t + half * t * t = 0 for t, where up is positive and gravity
    // therefore negative. From height 4 with speed -2 and deceleration -10, half is -5, root is 4
    // + 80 = 84, and the result is -(9.17 - 2) / -10, about 0.72 seconds.
    const FP half = deceleration * 0.5_fp;
    const FP root = speed * speed - height * (half * 4);
    return root > 0 ? -(Sqrt(root) + speed) / (half * 2) : FP();
}

}  // namespace

void FighterSystem::OnAdded(Frame& f, EntityRef entity, FighterComponent& fighter) {
    fighter.EnableCollider = true;
    FightingUtils::ResetComboSequence(f, entity);
    FightingUtils::ResetAirComboSequence(f, entity);
    FightingUtils::SetEnabled(f, entity, true);
    f.Set(entity, ColliderComponent{.Radius = fighter.Radius});
    for (const auto& [anim, variable] : kAnimOverrides) {
        FightingUtils::SetupAnimationOverrideVariable(f, entity, anim, variable);
    }
}

// Only the attacker's latest result is kept. An attacker without a CombatComponent is skipped.
void FighterSystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    if (auto* combat = f.TryGet<CombatComponent>(result.Attacker)) combat->LastHitResult = result;
}

void FighterSystem::OnMoveComplete(Frame& f, EntityRef entity, const FPVector3& from,
                                   const FPVector3& to, bool isTeleport) {
    auto* movement = f.TryGet<MovementComponent>(entity);
    if (movement) {
        const auto& gravity = f.Get<GravityMovementComponent>(entity);
        // Turns the distance of one tick into a speed per second: at an update rate of 30, sinking
        // by 0.1 gives -3.
        movement->YSpeed = (to.Y - from.Y) * f.UpdateRate();
        movement->YDeceleration = gravity.Deceleration;
        movement->IsFalling = !gravity.IsFloating && from.Y > to.Y;
        movement->Teleported = isTeleport;
        // Reads the speed and falling flag set just above, so it must come after them. On reaching
        // height 0 the root equals the speed's magnitude, the two cancel out, and the time is 0.
        movement->TimeUntilLanding =
            movement->IsFalling ? GetTimeUntilLanding(to.Y, movement->YSpeed, gravity.Deceleration)
                                : FP();
        const bool isAirborne = to.Y > 0;
        if (isAirborne != movement->IsAirborne) {
            // The air combo starts afresh at take-off, not at landing.
            if (isAirborne && f.Has<FighterComponent>(entity)) {
                FightingUtils::ResetAirComboSequence(f, entity);
            }
            movement->IsAirborne = isAirborne;
            // The tick of a take-off or landing does not count as falling, whatever the direction
            // of the move. This comes last because the landing time depends on the earlier value.
            movement->IsFalling = false;
        }
    }
    // Other moving entities get their movement data updated too, but no variables.
    if (!f.Has<FighterComponent>(entity)) return;
    VariablesService& variables = Variables(f);
    variables.SetVariable(f, entity, VariableConstants::EntityDistance,
                          FightingUtils::GetDistanceToOpponent(f, entity));
    if (movement) {
        variables.SetVariable(f, entity, VariableConstants::CODE_IsAirborne, movement->IsAirborne);
    }
}

void CooldownSystem::Update(Frame& f) {
    VariablesService& variables = Variables(f);
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        const FP remaining =
            variables.GetFloat(f, entity, VariableConstants::remaining_tag_team_cd);
        if (remaining <= 0) continue;
        // Clamped at 0: with 0.02 left and a tick of 0.03, the result is 0 rather than -0.01.
        variables.SetVariable(f, entity, VariableConstants::remaining_tag_team_cd,
                              Max(remaining - f.DeltaTime(), 0));
    }
}

void CooldownSystem::OnFightStart(Frame& f) {
    VariablesService& variables = Variables(f);
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        // A team needs two fighters to tag, so one without a partner gets no starting cooldown.
        if (!f.Exists(team.MainFighter) || !f.Exists(team.BenchFighter)) continue;
        const FP cooldown = GameplayTuning::Get(f).StartTagTeamCooldownMultiplier *
                            variables.GetFloat(f, team.MainFighter, VariableConstants::tag_team_cd);
        variables.SetVariable(f, entity, VariableConstants::remaining_tag_team_cd, cooldown);
        // Stores the full length beside the remaining time, so that the two start out equal. With
        // a multiplier of 0.5 and a tag_team_cd of 8, both are 4.
        variables.SetVariable(f, entity, VariableConstants::last_tag_max_cd, cooldown);
    }
}

void QueuedTagInSpecialSystem::Update(Frame& f) {
    for (auto [entity, team, queued] : f.Filter<TeamComponent, QueuedTagInSpecialComponent>()) {
        const auto phase = FightingUtils::TryGetAttackPhase(f, team.MainFighter);
        // Keeps waiting while the attack is in an earlier phase. If the main fighter is no longer
        // attacking, there is no phase, and the request is dropped below without starting the
        // special.
        if (phase && phase != AttackPhase::Recovery) continue;
        if (phase) TeamUtils::ActivateTagInSpecial(f, entity, queued.SpecialIndex);
        f.Remove<QueuedTagInSpecialComponent>(entity);
    }
}

void QueuedTagInSpecialSystem::OnAdded(Frame& f, EntityRef team, QueuedTagInSpecialComponent&) {
    Variables(f).SetVariable(f, team, VariableConstants::CODE_IsCombinationSpecialQueued, true);
}

void QueuedTagInSpecialSystem::OnRemoved(Frame& f, EntityRef team, QueuedTagInSpecialComponent&) {
    Variables(f).SetVariable(f, team, VariableConstants::CODE_IsCombinationSpecialQueued, false);
}

}  // namespace simulation
