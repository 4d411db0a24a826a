/*
 * Decides whether a fighter may act at this moment, and measures the distances that such decisions
 * need. The checks that return a reason stop at the first obstacle, so their order determines
 * which reason is reported when several apply. Specials and tag-outs share one chain of checks and
 * differ in whether they may cancel a running attack. For parries, `TryStampBlockPress` stores the
 * press frame on the team entity and `IsParryWindowOpen` reads it; the stamp must come before the
 * switch to the block state, as it is skipped while blocking.
 */
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/CollisionSystem.h"
#include "simulation/fight/movement/MapService.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/variables/VariablesService.h"

namespace simulation::FightingUtils {

namespace {

/// Returns whether the fighter may cancel its current light or medium attack, or its dash, into a
/// special or an enhanced tag-in.
bool IsCancellable(const Frame& f, EntityRef fighter) {
    if (IsDashing(f, fighter)) return true;
    if (!IsAttacking(f, fighter)) return false;
    const auto& context = f.Get<FighterStateMachineComponent>(fighter).Context.Context;
    const auto* attack = context.TryAs<FighterStateAttackContext>();
    // Attacking without an attack context means there is no phase to judge, so nothing can be
    // cancelled.
    if (!attack) return false;
    const bool isRecovering = attack->Phase == AttackPhase::Recovery;
    // A light attack has to reach recovery. A medium attack with index 0, the one that opens a
    // combo, can be cancelled in any phase, while one with index 1 has to recover, too. Other
    // attack types never qualify.
    return (attack->AttackType == AttackType::Light && isRecovering) ||
           (attack->AttackType == AttackType::Medium && (isRecovering || attack->AttackIndex == 0));
}

// Looks at the opposing side first, then at the fighter itself. `cancellable` only affects the
// last check; it doesn't lift stuns, knockdowns or any other obstacle.
ActionFailedReason CanSpecialOrTagOut(Frame& f, EntityRef fighter, bool cancellable) {
    using enum ActionFailedReason;
    VariablesService& variables = Variables(f);
    const EntityRef team = GetTeamEntity(f, fighter);
    // The `using enum` above brings in enumerators with the same names as the queries, and these
    // hide the functions. Calls to such queries therefore need the `FightingUtils::` prefix.
    if (FightingUtils::IsInputDisabled(f, fighter)) return IsInputDisabled;
    const EntityRef enemyTeam = TeamUtils::GetEnemyTeam(f, team);
    if (!f.Exists(enemyTeam)) return NoOpponentTeam;
    // This variable belongs to the team entity, not to a fighter. It is read for both teams, with
    // a different reason for each.
    if (variables.GetBool(f, enemyTeam, VariableConstants::synergy_surge)) {
        return OpponentInCombinationBasics;
    }
    // If the opposing team has no main fighter, these checks are skipped rather than failed.
    if (const EntityRef enemy = TeamUtils::GetMainFighter(f, enemyTeam); f.Exists(enemy)) {
        if (variables.GetBool(f, enemy, VariableConstants::opponent_specials_lock)) {
            return OpponentSpecialsLocked;
        }
        // An opponent's special stops blocking once it is in recovery. A missing phase also
        // compares unequal to `Recovery`, so it counts as still blocking.
        if (FightingUtils::IsSpecialAttacking(f, enemy) &&
            TryGetAttackPhase(f, enemy) != AttackPhase::Recovery) {
            return OpponentIsSpecialAttacking;
        }
        if (FightingUtils::IsTaggingIn(f, enemy)) return OpponentTaggingIn;
    }
    if (variables.GetBool(f, team, VariableConstants::synergy_surge)) return InCombinationBasics;
    if (IsInSpecialIntro(f, fighter)) return InSpecialIntro;
    if (FightingUtils::IsTaggingIn(f, fighter)) return IsTaggingIn;
    if (FightingUtils::IsDead(f, fighter)) return IsDead;
    if (FightingUtils::IsStunned(f, fighter)) return IsStunned;
    if (FightingUtils::IsHitStunned(f, fighter)) return IsHitStunned;
    if (FightingUtils::IsKnockedDown(f, fighter)) return IsKnockedDown;
    if (FightingUtils::IsAirborne(f, fighter)) return IsAirborne;
    // Both conditions are needed to get past a closed window. During a dash, for example, an
    // enhanced tag-out gets through while a plain one is refused.
    if (FightingUtils::IsNormalAttackWindowClosed(f, fighter) &&
        !(cancellable && IsCancellable(f, fighter))) {
        return IsNormalAttackWindowClosed;
    }
    return None;
}

/// Returns whether there is an opponent and it is alive.
bool HasLivingOpponent(Frame& f, EntityRef fighter) {
    const EntityRef enemy = GetEnemyTeamMainFighter(f, fighter);
    // An opponent whose death is delayed still counts as alive, because `IsDead` returns false for
    // it.
    return f.Exists(enemy) && !IsDead(f, enemy);
}

/// Returns the distance to the right wall if `toRight` is true, or else to the left one.
FP GetDistanceToWall(Frame& f, EntityRef fighter, bool toRight) {
    const FPBounds2 bounds = MapService::GetMapData(f).Bounds;
    const FP x = f.Get<Transform3D>(fighter).Position.X;
    const FP radius = f.Get<FighterComponent>(fighter).Radius;
    // Measures from the edge of the body that faces the wall. With bounds from -10 to 10, x = 7
    // and a radius of 1, the right wall is |7 + 1 - 10| = 2 away and the left one |7 - (1 - 10)| =
    // 16.
    return toRight ? Abs(x + radius - bounds.Max().X) : Abs(x - (radius + bounds.Min().X));
}

bool IsFacingRight(const Frame& f, EntityRef fighter) {
    return f.Get<Transform3D>(fighter).Forward().X > 0;
}

}  // namespace

ActionFailedReason CanAttack(Frame& f, EntityRef fighter) {
    using enum ActionFailedReason;
    if (FightingUtils::IsDead(f, fighter)) return IsDead;
    if (f.Has<FreezeComponent>(fighter)) return IsFrozen;
    // With a single player, a dead opposing team doesn't prevent attacks.
    if (f.Context().RuntimeConfig<RuntimeConfig>().PlayerCount > 1 &&
        TeamUtils::IsDead(f, TeamUtils::GetEnemyTeam(f, GetTeamEntity(f, fighter)))) {
        return OpponentTeamDead;
    }
    if (FightingUtils::IsInputDisabled(f, fighter)) return IsInputDisabled;
    if (FightingUtils::IsStunned(f, fighter)) return IsStunned;
    if (FightingUtils::IsHitStunned(f, fighter)) return IsHitStunned;
    if (FightingUtils::IsKnockedDown(f, fighter)) return IsKnockedDown;
    if (Variables(f).GetBool(f, fighter, VariableConstants::disable_attacks)) {
        return AttacksDisabled;
    }
    // A floating fighter passes this check and may attack in the air.
    if (FightingUtils::IsAirborneNotFloating(f, fighter)) return IsAirborneNotFloating;
    if (FightingUtils::IsDashing(f, fighter)) return IsDashing;
    if (FightingUtils::IsNormalAttackWindowClosed(f, fighter)) return IsNormalAttackWindowClosed;
    return None;
}

// Checks what concerns the special itself before the general situation, so a missing special or a
// lack of energy is reported even if the fighter is also stunned.
ActionFailedReason CanSpecial(Frame& f, EntityRef fighter, int32_t specialIndex) {
    using enum ActionFailedReason;
    if (!HasSpecial(f, fighter, specialIndex)) return SpecialNotEquipped;
    // Energy is stored on the team entity, so it isn't tied to a single fighter. Having exactly
    // the required amount is enough.
    const FP energy =
        Variables(f).GetFloat(f, GetTeamEntity(f, fighter), VariableConstants::energy);
    if (energy < GetEnergyRequiredForSpecial(f, fighter, specialIndex)) return NotEnoughEnergy;
    if (Variables(f).GetBool(f, fighter, VariableConstants::disable_specials)) {
        return SpecialsDisabled;
    }
    if (!HasLivingOpponent(f, fighter)) return OpponentTeamDead;
    return CanSpecialOrTagOut(f, fighter, true);
}

// Only the enhanced form needs a living opponent, and only it may cancel an attack or a dash.
ActionFailedReason CanTagOut(Frame& f, EntityRef fighter, bool isEnhanced) {
    if (isEnhanced && !HasLivingOpponent(f, fighter)) return ActionFailedReason::OpponentTeamDead;
    return CanSpecialOrTagOut(f, fighter, isEnhanced);
}

bool CanLaunch(Frame& f, EntityRef fighter) {
    const auto* component = f.TryGet<FighterComponent>(fighter);
    if (!component || !f.Has<CombatComponent>(fighter) || IsDead(f, fighter) ||
        !CombatUtils::HasAbilityForAnimState(f, fighter, AnimConstants::attack_launcher) ||
        !HasLivingOpponent(f, fighter) || IsAirborne(f, fighter) || IsDashing(f, fighter) ||
        IsStunned(f, fighter) || IsInputDisabled(f, fighter) || IsHitStunned(f, fighter)) {
        return false;
    }
    // An open window is enough. Otherwise the fighter may launch from the recovery of another
    // attack if the opponent is staggered; a launcher can't follow a launcher this way. The
    // opponent is known to exist here, as `HasLivingOpponent` was checked above.
    return !IsNormalAttackWindowClosed(f, fighter) ||
           (component->CurrentAttackType != AttackType::Launcher &&
            IsStaggered(f, GetEnemyTeamMainFighter(f, fighter)) &&
            TryGetAttackPhase(f, fighter) == AttackPhase::Recovery);
}

// Needs both sides to match: the opponent is throwing and has its escape window open, and this
// fighter is reacting to a throw. The final check on the hit result excludes reactions to other
// attacks.
bool CanThrowEscape(Frame& f, EntityRef fighter) {
    const EntityRef enemy = GetEnemyTeamMainFighter(f, fighter);
    if (!IsThrowing(f, enemy) ||
        !Variables(f).GetBool(f, enemy, VariableConstants::tech_throw_window) ||
        GetState(f, fighter) != FightingEntityState::HitReact) {
        return false;
    }
    const auto& context = f.Get<FighterStateMachineComponent>(fighter).Context.Context;
    const auto* reaction = context.TryAs<FighterStateHitReactContext>();
    return reaction && reaction->HitResult.AttackType == AttackType::Throw;
}

bool CanUseChargeAction(Frame& f, EntityRef fighter) {
    return IsValidAction(f, fighter, AnimConstants::charge_up_action) &&
           Variables(f).GetBool(f, fighter, VariableConstants::GaugeActionEnabled);
}

// One of the two animations is enough to hold a charge. `ChargeAttack` relies on this to pick its
// first state.
bool IsChargeActionAutoRelease(const Frame& f, EntityRef fighter) {
    return !IsValidAction(f, fighter, AnimConstants::charge_up_startup) &&
           !IsValidAction(f, fighter, AnimConstants::charge_up_idle);
}

// A distance of exactly `RunZone` is allowed. Without an opponent the distance is 0, so a positive
// `RunZone` then rules out running.
bool CanRun(Frame& f, EntityRef fighter) {
    return !f.Has<IsBenchedComponent>(fighter) && !RoundResultUtils::IsRoundOver(f) &&
           !Variables(f).GetBool(f, fighter, VariableConstants::disable_run) &&
           !IsInputDisabled(f, fighter) &&
           GetDistanceToOpponent(f, fighter) >= FightingConstants::RunZone;
}

bool IsParryWindowOpen(Frame& f, EntityRef fighter) {
    if (!IsBlocking(f, fighter) ||
        Variables(f).GetBool(f, fighter, VariableConstants::parry_cooldown)) {
        return false;
    }
    const auto* button = f.TryGet<BlockButtonComponent>(GetTeamEntity(f, fighter));
    const FP modifier =
        Variables(f).GetFloat(f, fighter, VariableConstants::Stat_ParryWindowMod) / 100;
    // The modifier is a percentage that stretches the window. With a window of 10 and a modifier
    // of 50, the limit is 10 * 1.5 = 15, so a press at frame 100 counts up to and including frame
    // 115. Without a recorded press, frame 0 is assumed.
    return f.Number() - (button ? button->BlockButtonDownFrame : 0) <=
           GameplayTuning::Get(f).ParryWindow * (1 + modifier);
}

void TryStampBlockPress(Frame& f, EntityRef fighter) {
    const EntityRef team = GetTeamEntity(f, fighter);
    // Skipping the stamp while blocking keeps a held button from renewing the parry window.
    if (!IsBlocking(f, fighter) && f.Exists(team)) f.Set(team, BlockButtonComponent{f.Number()});
}

// Uses the X axis only. Fighters at 2 and 7 with radii 1 and 1.5 are 5 - 2.5 = 2.5 apart.
// Overlapping bodies give 0, and so does a missing opponent.
FP GetDistanceToOpponent(Frame& f, EntityRef fighter) {
    const EntityRef enemyTeam = TeamUtils::GetEnemyTeam(f, GetTeamEntity(f, fighter));
    const EntityRef enemy = CollisionSystem::GetMainCollisionEntity(f, enemyTeam);
    if (!f.Exists(enemy)) return 0;
    const FP distance =
        Abs(f.Get<Transform3D>(fighter).Position.X - f.Get<Transform3D>(enemy).Position.X);
    return Max(0, distance - (f.Get<FighterComponent>(enemy).Radius +
                              f.Get<FighterComponent>(fighter).Radius));
}

// The limit itself is out of range. Without an opponent, any positive distance counts as in range.
bool InRange(Frame& f, EntityRef fighter, FP distance) {
    return GetDistanceToOpponent(f, fighter) < distance;
}

FP GetDistanceToBackWall(Frame& f, EntityRef fighter) {
    // The back wall is the left one for a fighter that faces right, hence the negation.
    return GetDistanceToWall(f, fighter, !IsFacingRight(f, fighter));
}

FP GetDistanceToFrontWall(Frame& f, EntityRef fighter) {
    return GetDistanceToWall(f, fighter, IsFacingRight(f, fighter));
}

}  // namespace simulation::FightingUtils
