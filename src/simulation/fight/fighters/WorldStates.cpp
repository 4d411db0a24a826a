/*
 * Runs the phases of a match: waiting for the players, cinematics, countdown, fight and end. Each
 * state keeps its progress in a context component on the world entity and moves on by calling
 * `WorldStateMachine::SwitchState` with the context type that the next state uses. Cinematics are
 * abilities played by one fighter, the driver, and last as long as that ability is active. The
 * countdown places the fighters and sends the benched ones away; the fight state makes up for what
 * was left out when the match skips directly to it.
 */
#include "simulation/fight/fighters/WorldStates.h"

#include "base/Exception.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/effects/EffectData.h"
#include "simulation/fight/fighters/FighterStateAbilityBase.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/MatchSystems.h"
#include "simulation/fight/fighters/PlayerSpawnSystem.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

void StartTimeline(Frame& f, EntityRef fighter, TimelineSystem::Name name) {
    TimelineSystem::PlayTimelineIfStopped(f, fighter, fighter, name);
}

void SwitchFighter(Frame& f, EntityRef fighter, FightingEntityState state) {
    if (f.Exists(fighter)) FightingUtils::SwitchState(f, fighter, state);
}

/// Makes the players who haven't finished loading lose.
void GiveUpWaiting(Frame& f) {
    // If no team exists at all, there is nobody to forfeit, so the players are spawned instead and
    // the waiting goes on.
    if (!f.Count<TeamComponent>()) return PlayerSpawnSystem::SpawnPlayers(f);
    for (auto [entity, loading] : f.Filter<PlayerLoadingFlagComponent>()) {
        PlayerDisconnectedSystem::ForfeitPlayer(f, loading.Player);
    }
}

}  // namespace

bool WorldStateWaitForPlayers::OnUpdate(Frame& f, FSMComponent&,
                                        WorldStateWaitForPlayersContextComponent& context) const {
    const auto& config = f.Context().RuntimeConfig<RuntimeConfig>();
    // Both conditions are needed: all teams must exist, and no player may still carry the loading
    // flag.
    if (f.Count<TeamComponent>() < config.PlayerCount || f.Count<PlayerLoadingFlagComponent>()) {
        constexpr int kLongestWait = 90;  // seconds
        // Frames are compared with seconds times the update rate: at 60 updates per second, the
        // wait ends after frame 5400. Other modes wait without a limit.
        if (config.GameMode == TrovGameMode::PvP && f.Number() > kLongestWait * f.UpdateRate()) {
            GiveUpWaiting(f);
        }
        return true;
    }
    // Reached only once everybody is ready, so `WaitTime` is an extra delay after loading and not
    // part of the wait above.
    context.Time += f.DeltaTime();
    if (context.Time < WaitTime) return true;
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        StartTimeline(f, team.MainFighter, TimelineEventConstants::vfx_passive);
    }
    // A match with a single player goes to the countdown without intros, whatever `SkipIntros`
    // says.
    if (config.PlayerCount == 1) {
        WorldStateMachine::SwitchState(f, WorldStateType::Countdown,
                                       WorldStateCountdownContextComponent());
    } else if (config.SkipIntros) {
        // This also leaves out the countdown, which is why `WorldStateFight::OnEnter` checks for
        // this transition.
        WorldStateMachine::SwitchState(f, WorldStateType::Fight);
    } else {
        WorldStateMachine::SwitchState(f, WorldStateType::Intro,
                                       WorldStateCinematicContextComponent());
    }
    return true;
}

void WorldStateCinematic::OnEnter(Frame& f, FSMComponent& fsm,
                                  WorldStateCinematicContextComponent& context) const {
    // Team 1 is the left one and team 2 the right one. Other driver types keep the driver already
    // in the context, such as the winner's main fighter passed by `StartOutro`.
    const bool isLeft = DriverType == WorldStateCinematicDriverType::LeftMain;
    if (isLeft || DriverType == WorldStateCinematicDriverType::RightMain) {
        const EntityRef team = TeamUtils::GetTeamByID(f, isLeft ? 1 : 2);
        if (team) context.Driver = TeamUtils::GetMainFighter(f, team);
    }
    // A cinematic without a driver counts as skipped, so the next update moves on at once.
    context.Skipped = !context.Driver;
    if (context.Driver) Start(f, fsm.Owner, context);
}

void WorldStateCinematic::Start(Frame& f, EntityRef world,
                                WorldStateCinematicContextComponent& context) const {
    const EntityRef driver = context.Driver;
    const AbilityData* ability =
        f.FindAsset(CombatUtils::GetAbilityFromAnimState(f, driver, TimelineName));
    f.Signal(&IOnCinematicStart::OnCinematicStart, driver);
    // Remembers whether the ambient effect has to be started again when the cinematic ends.
    context.ResumeAmbientVFX =
        TimelineSystem::StopTimeline(f, driver, TimelineEventConstants::vfx_ambient);
    if (!ability) return;
    // `OnUpdate` and `OnExit` use the same instance ID to follow this ability and to stop it.
    f.Signal(&IOnStartAbility::StartAbility, f.Get<AbilityComponent>(driver), world, ability,
             FPVector3(), context.AbilityInstanceID, false, false);
}

bool WorldStateCinematic::OnUpdate(Frame& f, FSMComponent&,
                                   WorldStateCinematicContextComponent& context) const {
    if (!context.Skipped &&
        StateAbilities::IsActive(f, context.Driver, context.AbilityInstanceID)) {
        return true;
    }
    // The override applies only to skipped cinematics, and `None` means that there is no override.
    // A cinematic that plays to its end goes to `NextState`.
    const WorldStateType next = context.Skipped && OverrideSkipState != WorldStateType::None
                                    ? OverrideSkipState
                                    : NextState;
    // The context type is fixed at compile time, so each kind of target state needs its own call.
    if (next == WorldStateType::Intro || next == WorldStateType::Intro2) {
        WorldStateMachine::SwitchState(f, next, WorldStateCinematicContextComponent());
    } else if (next == WorldStateType::Countdown) {
        WorldStateMachine::SwitchState(f, next, WorldStateCountdownContextComponent());
    } else {
        WorldStateMachine::SwitchState(f, next);
    }
    return true;
}

void WorldStateCinematic::OnExit(Frame& f, FSMComponent&,
                                 WorldStateCinematicContextComponent& context) const {
    // Sent even if there was no driver, so handlers can receive an empty entity.
    f.Signal(&IOnCinematicEnd::OnCinematicEnd, context.Driver);
    if (!context.Driver) return;
    // A skipped cinematic can be left while its ability is still running, so it is stopped here.
    StateAbilities::Stop(f, context.Driver, context.AbilityInstanceID);
    if (context.ResumeAmbientVFX) {
        StartTimeline(f, context.Driver, TimelineEventConstants::vfx_ambient);
    }
}

void WorldStateOutro::OnEnter(Frame& f, FSMComponent& fsm,
                              WorldStateCinematicContextComponent& context) const {
    // The base class settles the driver and starts the cinematic; then the benched fighters are
    // taken off the scene.
    WorldStateCinematic::OnEnter(f, fsm, context);
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        SwitchFighter(f, team.BenchFighter, FightingEntityState::Bench);
    }
}

bool WorldStateCountdown::ShouldShowBenchCharacter(Frame& f, EntityRef team) {
    const EntityRef bench = TeamUtils::GetBenchFighter(f, team);
    // A dead benched fighter isn't shown in the countdown, nor is it tagged out later.
    return f.Exists(bench) && Variables(f).GetFloat(f, bench, VariableConstants::hp) > 0;
}

void WorldStateCountdown::OnEnter(Frame& f, FSMComponent&,
                                  WorldStateCountdownContextComponent& context) const {
    context.Time = 0;
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        const auto place =
            static_cast<size_t>(FightingEntityConfig::TeamIDToStartingInfoIndex(team.TeamID));
        // Checked before the index is used below, so a team ID without a starting place stops the
        // match setup with an exception instead of reading past the array.
        if (place >= std::size(FightingEntityConfig::StartPosition)) {
            throw base::InvalidOperationError(
                "index outside FightingEntityConfig.StartPosition bounds");
        }
        const EntityRef main = team.MainFighter;
        if (!f.Exists(main)) continue;
        FightingUtils::TeleportToPosition(f, main, FightingEntityConfig::StartPosition[place]);
        StartTimeline(f, main, TimelineEventConstants::vfx_ambient);
        StartTimeline(f, main, TimelineEventConstants::vfx_passive);
        // The main fighter must have been teleported already, because the benched one is placed
        // relative to it. The X offset is mirrored by the benched fighter's facing: with the main
        // fighter at X 3 and an offset of 1, it stands at 4 or at 2.
        if (ShouldShowBenchCharacter(f, entity)) {
            auto& transform = f.Get<Transform3D>(team.BenchFighter);
            const FPVector3& offset = BenchedStartingPositionOffset;
            const FP side = transform.Forward().X > 0 ? 1 : -1;
            transform.Position =
                f.Get<Transform3D>(main).Position + FPVector3{offset.X * side, offset.Y, offset.Z};
            SwitchFighter(f, team.BenchFighter, FightingEntityState::Idle);
            StartTimeline(f, team.BenchFighter, TimelineEventConstants::vfx_ambient);
            StartTimeline(f, team.BenchFighter, TimelineEventConstants::vfx_passive);
        }
        SwitchFighter(f, main, FightingEntityState::Idle);
    }
}

bool WorldStateCountdown::OnUpdate(Frame& f, FSMComponent&,
                                   WorldStateCountdownContextComponent& context) const {
    context.Time += f.DeltaTime();
    // `TriggeredTagOut` keeps the delay from firing again on each later frame. Skipping the
    // countdown tags the benched fighters out without waiting for the delay.
    if ((!context.TriggeredTagOut && context.Time > BenchedHeroTagOutDelay) ||
        context.SkipCountdown) {
        for (auto [entity, team] : f.Filter<TeamComponent>()) {
            if (!ShouldShowBenchCharacter(f, entity)) continue;
            // From here the fighter states take over: `PreTagOut` leads to `TagOut`, and that to
            // `Bench`.
            SwitchFighter(f, team.BenchFighter, FightingEntityState::PreTagOut);
        }
        context.TriggeredTagOut = true;
    }
    if (context.Time <= CountdownTime && !context.SkipCountdown) return true;
    WorldStateMachine::SwitchState(f, WorldStateType::Fight);
    f.Signal(&IOnFightStart::OnFightStart);
    return true;
}

void WorldStateFight::OnEnter(Frame& f, FSMComponent& fsm, WorldStateContextComponent&) const {
    f.Add<FightStartedFlagComponent>(fsm.Owner);
    // Coming directly from the waiting state means that no countdown has put the main fighters
    // into `Idle`, so it is done here.
    const bool skippedIntros = f.Get<FSMTransitionTempComponent>(fsm.Owner).FromState ==
                               static_cast<int32_t>(WorldStateType::WaitForPlayers);
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        if (skippedIntros) SwitchFighter(f, team.MainFighter, FightingEntityState::Idle);
    }
    for (auto [entity, team] : f.Filter<TeamComponent>()) {
        for (const auto name :
             {TimelineEventConstants::vfx_ambient, TimelineEventConstants::vfx_passive}) {
            // Timelines start only if stopped, so effects already running since the countdown
            // aren't restarted.
            StartTimeline(f, team.MainFighter, name);
            StartTimeline(f, team.BenchFighter, name);
        }
    }
}

void WorldStatePostFight::OnEnter(Frame& f, FSMComponent&, WorldStateContextComponent&) const {
    // The event can be null, and then the winner isn't looked up either.
    if (auto* event = f.Event<EventGameOver>()) event->WinningTeam = TeamUtils::GetWinningTeam(f);
}

}  // namespace simulation
