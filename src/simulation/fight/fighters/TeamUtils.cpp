/*
 * Answers what a team may do and carries out its tag-ins. A normal tag-in swaps the two roles on
 * the team component first, then brings in the new main fighter, sends out the old one and starts
 * the team's cooldown. A tag-in special leaves the roles alone: it is started or queued depending
 * on the main fighter's attack phase, and starting it signals the handlers and places the benched
 * fighter near the enemy. Cooldowns and flags are variables, some stored on the team entity and
 * some on a fighter, so the entity passed to the lookup matters.
 */
#include "simulation/fight/fighters/TeamUtils.h"

#include "simulation/fight/fighters/FreezeSystem.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/model/Events.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/variables/VariablesService.h"

namespace simulation::TeamUtils {

namespace {

// The sign of the forward X axis, used to mirror offsets: 1 when facing towards positive X, -1
// when facing the other way.
FP FacingOf(const Frame& f, EntityRef fighter) {
    return Sign(f.Get<Transform3D>(fighter).Forward().X);
}

/// Returns the height at which a fighter dashing in from above will meet the enemy.
FP GetMeetingHeight(Frame& f, EntityRef enemy) {
    constexpr FP kShare = FP::FromRaw(0xA667);  // 0.65
    constexpr FP kAhead = FP::FromRaw(0x4CCD);  // 0.3 seconds
    const auto* movement = f.TryGet<MovementComponent>(enemy);
    if (!movement || !movement->IsAirborne) return 0;
    const FP height = f.Get<Transform3D>(enemy).Position.Y;
    // A rising enemy is met at 65% of its current height, so 2 becomes 1.3. Only a falling one
    // needs the prediction below.
    if (!movement->IsFalling) return height * kShare;
    // Position after 0.3 seconds under constant acceleration. Height 3, `YSpeed` -4 and
    // `YDeceleration` -10 give 3 - 1.2 - 0.45 = 1.35, and 65% of that is about 0.88. A prediction
    // below the ground is clamped to 0.
    const FP predicted =
        height + movement->YSpeed * kAhead + movement->YDeceleration * 0.5_fp * kAhead * kAhead;
    return Max(predicted * kShare, 0);
}

FPVector3 GetOffensiveTagInPosition(Frame& f, EntityRef enemy, const FPVector3& leaving, FP side) {
    const FPVector2 offset = GameplayTuning::Get(f).OffensiveTagInOffset;
    // Without an enemy, the fighter enters relative to where the leaving one stood, at ground
    // height.
    FPVector3 position{leaving.X, 0, 0};
    if (f.Exists(enemy)) {
        position = {f.Get<Transform3D>(enemy).Position.X, GetMeetingHeight(f, enemy), 0};
    }
    return position + FPVector3{offset.X * side, offset.Y, 0};
}

bool HasBothFighters(const Frame& f, EntityRef team) {
    return f.Exists(GetMainFighter(f, team)) && f.Exists(GetBenchFighter(f, team));
}

}  // namespace

bool IsDead(Frame& f, EntityRef team) {
    const EntityRef bench = GetBenchFighter(f, team);
    // A team without a benched fighter is dead as soon as its main fighter is.
    return FightingUtils::IsDead(f, GetMainFighter(f, team)) &&
           (!f.Exists(bench) || FightingUtils::IsDead(f, bench));
}

// The first failing check decides the reason, so the order matters: a team that is cooling down
// and whose benched fighter is dead reports `BenchFighterDead`.
ActionFailedReason CanTagIn(Frame& f, EntityRef team, bool isEnhanced) {
    using enum ActionFailedReason;
    const EntityRef main = GetMainFighter(f, team);
    const EntityRef bench = GetBenchFighter(f, team);
    if (!f.Exists(bench)) return NoBenchFighter;
    if (FightingUtils::IsDead(f, bench)) return BenchFighterDead;
    if (!f.Has<FighterComponent>(main)) return NoMainFighter;
    const ActionFailedReason reason = FightingUtils::CanTagOut(f, main, isEnhanced);
    if (reason != None) return reason;
    if (Variables(f).GetFloat(f, team, VariableConstants::remaining_tag_team_cd) > 0) {
        return TagInsCoolingDown;
    }
    return Variables(f).GetBool(f, team, VariableConstants::disable_tag_in) ? TagInsDisabled : None;
}

bool TagIn(Frame& f, EntityRef team, TagInType type, bool skipTagOutSequence) {
    if (!HasBothFighters(f, team)) return false;
    VariablesService& variables = Variables(f);
    // Both fighters, the position and the facing must be read before `SwapMainFighter`, because
    // afterwards `GetMainFighter` returns the entering fighter.
    const EntityRef leaving = GetMainFighter(f, team);
    const EntityRef entering = GetBenchFighter(f, team);
    const FPVector3 position = f.Get<Transform3D>(leaving).Position;
    const FP side = FacingOf(f, leaving);
    const bool skipIntro =
        position.Y > 0 || variables.GetBool(f, leaving, VariableConstants::skip_tagout_intro);
    SwapMainFighter(f, team, type);

    // An entering fighter without a valid intro loop can't dash in, so it takes the defensive
    // entry whatever the type. That entry is on the ground, shifted along the leaving fighter's
    // facing.
    if (type == TagInType::Defensive ||
        !FightingUtils::IsValidAction(f, entering, AnimConstants::tag_in_intro_loop)) {
        const FP offset = GameplayTuning::Get(f).DefensiveTagInOffset * side;
        FightingUtils::DefensiveTagIn(f, entering, {position.X + offset, 0, position.Z});
    } else {
        FightingUtils::OffensiveTagIn_Looping(
            f, entering,
            GetOffensiveTagInPosition(f, GetEnemyTeamMainFighter(f, team), position, side));
    }
    // Death takes precedence over the type: a dead fighter gets its outro even in an enhanced
    // tag-in, while a living one isn't sent out here in that case.
    if (FightingUtils::IsDead(f, leaving)) {
        FightingUtils::TagOutDeathOutro(f, leaving);
    } else if (type != TagInType::Enhanced) {
        FightingUtils::TagOut(f, leaving, skipIntro, skipTagOutSequence);
    }
    if (!skipTagOutSequence) {
        TimelineSystem::PlayTimelineOneShot(
            f, leaving, leaving, TimelineEventConstants::pre_tag_out_vfx, position.XY(), 0);
    }
    // The length comes from the leaving fighter's variables but is stored on the team, where
    // `CanTagIn` refuses further tag-ins while the remaining time is above 0.
    const FP cooldown =
        variables.GetFloat(f, leaving,
                           type == TagInType::Enhanced ? VariableConstants::tag_team_cd_enhanced
                                                       : VariableConstants::tag_team_cd);
    variables.SetVariable(f, team, VariableConstants::remaining_tag_team_cd, cooldown);
    variables.SetVariable(f, team, VariableConstants::last_tag_max_cd, cooldown);
    return true;
}

bool SwapMainFighter(Frame& f, EntityRef team, TagInType type) {
    auto* component = f.TryGet<TeamComponent>(team);
    if (!component || !component->BenchFighter) return false;
    std::swap(component->MainFighter, component->BenchFighter);
    // These are copies, so the lines below don't depend on the component pointer staying valid
    // while components are added or removed and signal handlers run.
    const auto [main, bench] = std::pair(component->MainFighter, component->BenchFighter);
    f.Remove<IsBenchedComponent>(main);
    f.Add<IsBenchedComponent>(bench);
    if (auto* event = f.Event<EventTagOut>()) {
        event->Team = team;
        event->TagInEntity = main;
        event->TagOutEntity = bench;
        event->TagInType = type;
    }
    f.Signal(&IOnTagOut::OnTagOut, team, main, bench, type);
    return true;
}

// The states are checked by precedence: a queued special is reported before an active one, and
// both before the combo window and the fighter's own conditions are looked at.
TagInSpecialState GetTagInSpecialState(Frame& f, EntityRef team, int32_t specialIndex) {
    using enum TagInSpecialState;
    const EntityRef bench = GetBenchFighter(f, team);
    if (!HasBothFighters(f, team) || FightingUtils::IsDead(f, bench)) return Unavailable;
    if (f.Has<QueuedTagInSpecialComponent>(team)) return Queued;
    if (Variables(f).GetBool(f, team, VariableConstants::IsCombinationSpecial)) return Active;
    if (Variables(f).GetBool(f, team, VariableConstants::disable_tag_in_specials) ||
        !Variables(f).GetBool(f, team, VariableConstants::combo_special_window)) {
        return Unavailable;
    }
    return FightingUtils::CanSpecial(f, bench, specialIndex) == ActionFailedReason::None
               ? Available
               : Unavailable;
}

bool CanTagInSpecial(Frame& f, EntityRef team, int32_t specialIndex) {
    return GetTagInSpecialState(f, team, specialIndex) == TagInSpecialState::Available;
}

bool TagInSpecial(Frame& f, EntityRef team, int32_t specialIndex) {
    if (!HasBothFighters(f, team)) return false;
    const auto phase = FightingUtils::TryGetAttackPhase(f, GetMainFighter(f, team));
    // Recovery starts the special at once. In the other attack phases it is stored on the team
    // entity, which `GetTagInSpecialState` then reports as `Queued`.
    if (phase == AttackPhase::Recovery) {
        ActivateTagInSpecial(f, team, specialIndex);
    } else if (phase) {
        f.Set(team, QueuedTagInSpecialComponent{specialIndex});
    }
    return true;
}

bool ActivateTagInSpecial(Frame& f, EntityRef team, int32_t specialIndex) {
    if (!HasBothFighters(f, team)) return false;
    const EntityRef main = GetMainFighter(f, team);
    const EntityRef bench = GetBenchFighter(f, team);
    // Handlers run before the benched fighter is moved, so they still see its old position.
    f.Signal(&IOnTagInSpecial::OnTagInSpecial, team, bench, main, specialIndex);

    FPVector3 position = f.Get<Transform3D>(main).Position;
    const EntityRef enemy = GetEnemyTeamMainFighter(f, team);
    if (f.Exists(enemy)) {
        constexpr FP kSlowFall = FP::FromRaw(0x3333);  // 0.2
        position.X = f.Get<Transform3D>(enemy).Position.X;
        position.Y = 0;
        KnockbackMovementSystem::ResetKnockback(f, enemy);
        if (auto* gravity = f.TryGet<GravityMovementComponent>(enemy)) {
            // Only ever lowers the scale: 1 becomes 0.2, but an enemy already falling at 0.1 keeps
            // that.
            gravity->FallGravityScale = Min(gravity->FallGravityScale, kSlowFall);
        }
    }
    // Places the fighter 1.5 behind the target point as seen along the main fighter's facing: with
    // the enemy at X 4 and a facing of 1, it lands at 2.5. Without an enemy, the point is the main
    // fighter's own position.
    position.X += -1.5_fp * FacingOf(f, main);
    FightingUtils::TeleportToPosition(f, bench, position);
    return true;
}

void ApplyFreeze(Frame& f, EntityRef team) {
    const EntityRef main = GetMainFighter(f, team);
    if (f.Exists(main)) FreezeSystem::ApplyFreeze(f, main, FightingConstants::kIndefinitely);
}

void ResetFreeze(Frame& f, EntityRef team) { f.Remove<FreezeComponent>(GetMainFighter(f, team)); }

}  // namespace simulation::TeamUtils
