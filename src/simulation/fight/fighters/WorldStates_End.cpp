/*
 * Decides who wins when fighters die or the time runs out, and moves the match on from there.
 * Entering a state resets its timers and, if the match is over, records the result through
 * RoundResultUtils; OnUpdate then counts time until the outro can start. The winner isn't passed
 * between the two steps but read back with TeamUtils::GetWinningTeam, so the result has to be
 * recorded first. All progress lives in the context components, because the methods are const and
 * the state objects hold only settings.
 */
#include "base/Exception.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStates.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

bool IsPvP(const Frame& f) {
    return f.Context().RuntimeConfig<RuntimeConfig>().GameMode == TrovGameMode::PvP;
}

EntityRef GetFirstTeam(const Frame& f) {
    const EntityRef team = TeamUtils::GetTeamByID(f, 1);
    if (!team) throw base::InvalidOperationError("team0 != null");
    return team;
}

// Hit stun keeps a body from counting as still, even in a dead state. A fighter without an
// AnimComponent has nothing to play out and counts as complete at once.
bool IsDeadIdleComplete(Frame& f, EntityRef fighter) {
    const FightingEntityState state = FightingUtils::GetState(f, fighter);
    if (state != FightingEntityState::DeadIdle && state != FightingEntityState::DeadDoT) {
        return false;
    }
    if (FightingUtils::IsHitStunned(f, fighter)) return false;
    const auto* anim = f.TryGet<AnimComponent>(fighter);
    return !anim || Anim::GetNextOrCurrentState(*anim).NormalizedTime >= 1;
}

// The result is a fraction from 0 to 1: 50 of 200 health gives 0.25. A missing fighter or a
// maximum of zero gives 0, which also avoids the division by zero.
FP GetHPPercentage(Frame& f, EntityRef fighter) {
    if (!f.Exists(fighter)) return 0;
    const FP maximum = Variables(f).GetFloat(f, fighter, VariableConstants::max_hp);
    if (maximum <= 0) return 0;
    return Clamp01(Variables(f).GetFloat(f, fighter, VariableConstants::hp) / maximum);
}

// Ranges from 0 to 2, and an absent partner adds 0. Two fighters at 0.6 each (1.2) therefore beat
// a single one at full health (1).
FP GetTeamCumulativeHP(Frame& f, EntityRef team) {
    return GetHPPercentage(f, TeamUtils::GetMainFighter(f, team)) +
           GetHPPercentage(f, TeamUtils::GetBenchFighter(f, team));
}

}  // namespace

void WorldStateKO::OnEnter(Frame& f, FSMComponent& fsm,
                           WorldStateKOContextComponent& context) const {
    context.Time = 0;
    context.TimeInDeadIdle = 0;
    context.WaitTimeInDeadIdle = KOWaitTime;
    if (!context.GameOver) return;
    if (const auto* killed = f.TryGet<KilledByAttackComponent>(context.Victim)) {
        f.Set(fsm.Owner, *killed);
    }
    if (!context.DoubleKO) {
        RoundResultUtils::Win(f, TeamUtils::GetEnemyTeam(f, context.VictimTeam));
    } else if (IsPvP(f)) {
        RoundResultUtils::Draw(f, GetFirstTeam(f));
    } else {
        RoundResultUtils::Win(f, GetFirstTeam(f));
    }
}

bool WorldStateKO::OnUpdate(Frame& f, FSMComponent&, WorldStateKOContextComponent& context) const {
    const EntityRef victim = context.Victim;
    const EntityRef team = context.VictimTeam;
    const EntityRef enemyTeam = TeamUtils::GetEnemyTeam(f, team);
    const EntityRef enemy = TeamUtils::GetMainFighter(f, enemyTeam);
    const bool isMainDead = FightingUtils::IsDead(f, TeamUtils::GetMainFighter(f, team));
    const bool isEnemyDead = FightingUtils::IsDead(f, enemy);
    const bool areBothDead = isMainDead && isEnemyDead;

    // The wait ends early if the victim is no longer the main fighter. FallbackKOMaxTime ends it
    // if a body never comes to rest, since Time grows on each waiting tick but TimeInDeadIdle only
    // while the bodies lie still.
    if (TeamUtils::GetMainFighter(f, team) == victim &&
        context.TimeInDeadIdle <= context.WaitTimeInDeadIdle && context.Time <= FallbackKOMaxTime) {
        context.Time += f.DeltaTime();
        if (IsDeadIdleComplete(f, victim) && (!areBothDead || IsDeadIdleComplete(f, enemy))) {
            const auto isIdle = [&f](EntityRef fighter) {
                return FightingUtils::GetState(f, fighter) == FightingEntityState::DeadIdle;
            };
            // A body in DeadDoT needs no further pause: the limit becomes 0, so the first tick
            // added below already exceeds it.
            context.WaitTimeInDeadIdle =
                isIdle(victim) || (areBothDead && isIdle(enemy)) ? KOWaitTime : FP();
            context.TimeInDeadIdle += f.DeltaTime();
        }
        return true;
    }

    // Nobody has lost yet, so dead main fighters are replaced and the fight resumes.
    if (!TeamUtils::IsDead(f, team) && !TeamUtils::IsDead(f, enemyTeam)) {
        if (areBothDead) Separate(f, victim, enemy);
        if (isMainDead) TeamUtils::TagIn(f, team, TagInType::Defensive, false);
        if (isEnemyDead) TeamUtils::TagIn(f, enemyTeam, TagInType::Defensive, false);
        WorldStateMachine::SwitchState(f, WorldStateType::Fight);
        return true;
    }
    TimelineSystem::StopAllTimelines(f);
    const EntityRef winner = TeamUtils::GetWinningTeam(f);
    if (!winner) throw base::InvalidOperationError("winningTeam != null");
    WorldStateMachine::StartOutro(f, winner);
    return true;
}

void WorldStateKO::Separate(Frame& f, EntityRef fighter, EntityRef other) const {
    const FPVector3 sum = f.Get<Transform3D>(fighter).Position + f.Get<Transform3D>(other).Position;
    const auto half = [](FP value) { return FP::FromRaw(value.Raw() / 2); };
    const FPVector3 middle{half(sum.X), half(sum.Y), half(sum.Z)};
    // The middle is computed before anyone moves. Fighters at x = 2 and x = 4 who face each other,
    // with a distance of 3, end up at 0 and 6.
    for (const EntityRef each : {fighter, other}) {
        const FPVector3 forward = f.Get<Transform3D>(each).Forward();
        FightingUtils::TeleportToPosition(f, each, middle - forward * DoubleKOSeperationDistance);
    }
}

void WorldStateTimeOver::OnEnter(Frame& f, FSMComponent&,
                                 WorldStateTimeOverContextComponent& context) const {
    context.Time = 0;
    const EntityRef first = TeamUtils::GetTeamByID(f, 1);
    const EntityRef second = TeamUtils::GetTeamByID(f, 2);
    if (!IsPvP(f)) return RoundResultUtils::Win(f, second ? second : first);
    const FP firstHealth = GetTeamCumulativeHP(f, first);
    const FP secondHealth = GetTeamCumulativeHP(f, second);
    if (firstHealth == secondHealth) return RoundResultUtils::Draw(f, first);
    RoundResultUtils::Win(f, firstHealth > secondHealth ? first : second);
}

bool WorldStateTimeOver::OnUpdate(Frame& f, FSMComponent&,
                                  WorldStateTimeOverContextComponent& context) const {
    context.Time += f.DeltaTime();
    if (context.Time >= WaitTime) WorldStateMachine::StartOutro(f, TeamUtils::GetWinningTeam(f));
    return true;
}

}  // namespace simulation
