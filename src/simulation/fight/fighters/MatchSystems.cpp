/*
 * Systems that steer a match from outside the fighters: one ends it on time, one tracks who has
 * loaded, and one awards it when a player leaves. The time limit and the forfeit both act through
 * WorldStateMachine, whose current state in turn decides whether the timer check runs.
 */
#include "simulation/fight/fighters/MatchSystems.h"

#include "simulation/core/Log.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/setup/RuntimeConfig.h"

namespace simulation {

void MatchTimerSystem::Update(Frame& f) {
    const FP limit = f.Context().RuntimeConfig<RuntimeConfig>().TimeLimitSeconds;
    // A limit of zero or less means no limit. Once the state is TimeOver, ShouldRunMatchTimer
    // returns false, so the switch isn't repeated.
    if (limit > 0 && ShouldRunMatchTimer(f) && limit < GetMatchTime(f)) {
        WorldStateMachine::SwitchState(f, WorldStateType::TimeOver,
                                       WorldStateTimeOverContextComponent());
    }
}

bool MatchTimerSystem::ShouldRunMatchTimer(const Frame& f) {
    const WorldStateType state = WorldStateMachine::GetWorldState(f);
    if (state == WorldStateType::Fight) return true;
    const auto* knockOut = f.TryGetSingleton<WorldStateKOContextComponent>();
    // A knockout that doesn't end the game still counts as match time.
    return state == WorldStateType::KO && knockOut && !knockOut->GameOver;
}

FP MatchTimerSystem::GetMatchTime(const Frame& f) {
    const auto* tracking = f.TryGet<StatTrackingComponent>(f.SingletonEntity<WorldComponent>());
    return tracking ? tracking->Stats.TimeAlive : FP();
}

void PlayerReadySystem::Update(Frame& f) {
    for (PlayerRef player = 0; player < f.PlayerCount(); ++player) {
        if (dynamic_cast<const CommandPlayerReady*>(f.GetPlayerCommand(player))) {
            // The bit is not cleared here, so a loading flag added later for the same player is
            // removed as well.
            f.Globals().PlayersReady.Set(player);
        }
    }
    for (auto [entity, loading] : f.Filter<PlayerLoadingFlagComponent>()) {
        if (f.Globals().PlayersReady.IsSet(loading.Player)) {
            f.Remove<PlayerLoadingFlagComponent>(entity);
        }
    }
}

void PlayerDisconnectedSystem::OnPlayerDisconnected(Frame& f, PlayerRef player) {
    Log::Error("OnPlayerDisconnected " + std::to_string(player));
    ForfeitPlayer(f, player);
}

void PlayerDisconnectedSystem::ForfeitPlayer(Frame& f, PlayerRef player) {
    // Leaving after the round is decided must not overturn its result.
    if (RoundResultUtils::IsRoundOver(f)) return;
    for (auto [entity, team, link] : f.Filter<TeamComponent, PlayerLink>()) {
        if (link.Player != player) continue;
        if (team.EnemyTeam) ForfeitTo(f, team.EnemyTeam);
        return;
    }
}

void PlayerDisconnectedSystem::ForfeitTo(Frame& f, EntityRef winningTeam) {
    RoundResultUtils::Win(f, winningTeam);
    WorldStateMachine::StartOutro(f, winningTeam);
}

}  // namespace simulation
