/*
 * Holds a fight back until its scenes, its visuals and its players are ready. The steps poll:
 * OnUpdate returns Running until the awaited condition holds. The scene steps go through the
 * current map's scene controller, and both wait steps share TryResolve, which reads the
 * simulation's state through the visual world. Behaviour_WaitForPlayers also reports this device's
 * players as ready.
 */
#include "game/steps/fight/ReadinessSteps.h"

#include "engine/device/Log.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualMap.h"
#include "fight/visuals/VisualWorld.h"
#include "game/downloads/AssetDownloadTelemetry.h"
#include "game/steps/fight/SimulationSteps.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/session/Relay.h"
#include "simulation/session/Runners.h"

namespace game {

using fight::GameBehaviour, simulation::WorldStateType;

namespace {

fight::SceneController* SubScenes() {
    const fight::VisualMap* const map = GameBehaviour::GetCurrentMap();
    return map ? map->SceneController() : nullptr;
}

}  // namespace

BehaviourStatus Behaviour_WaitForMainScene::OnUpdate(GameStateContext&) {
    if (GameBehaviour::GetCurrentMap()) return BehaviourStatus::Succeeded;
    // Without a running game no map can be expected, so the step fails instead of waiting on.
    return fight::LattixUtils::GetLattixGame() ? BehaviourStatus::Running : BehaviourStatus::Failed;
}

void Behaviour_LoadSubScenes::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    auto* const scenes = SubScenes();
    if (!scenes) return;
    scenes->LoadScenes([](const std::string& address, const std::exception_ptr& error) {
        AssetDownloadTelemetry::SendLoadFailed(
            {.Source = AssetDownloadTelemetry::AssetDownloadFailureSource::LoadScene,
             .AssetKey = address,
             .Fatal = true},
            error);
    });
}

BehaviourStatus Behaviour_LoadSubScenes::OnUpdate(GameStateContext&) {
    const auto* const scenes = SubScenes();
    // A map without a scene controller, or no map at all, has nothing to load and counts as ready.
    return !scenes || scenes->IsReady() ? BehaviourStatus::Succeeded : BehaviourStatus::Running;
}

BehaviourStatus Behaviour_UnloadSubScenes::OnUpdate(GameStateContext&) {
    if (auto* const scenes = SubScenes()) scenes->UnloadScenes();
    return BehaviourStatus::Succeeded;
}

// The base is initialized before the member, so the client is tested here before it is moved from.
// A null client means that no room is watched.
FightWaitBehaviour::FightWaitBehaviour(std::string name, RelayClientPtr client)
    : TrovTimedBehaviour(std::move(name), client ? "ID_COMMON_BOOT_BASE_WAIT_PLAYERS"
                                                 : "ID_COMMON_BOOT_BASE_STARTING_MATCH"),
      _client(std::move(client)) {}

// An unresolved answer carries the status that the caller returns: Failed without a fight or its
// visuals, otherwise the default one.
FightWaitBehaviour::Resolution FightWaitBehaviour::TryResolve() const {
    const auto fight = simulation::Runners::Instance().Find(FIGHT_RUNNER);
    const GameBehaviour* const root = GameBehaviour::Instance();
    if (!root || !fight) return {.Status = BehaviourStatus::Failed};
    const auto* const world = root->EntityManager()->GetSingletonVisualEntity<fight::VisualWorld>();
    const WorldStateType state = world ? world->GetSimState() : WorldStateType::None;
    if (state == WorldStateType::None) return {};
    const simulation::RelayRoom* const room = _client ? _client->CurrentRoom() : nullptr;
    // Checked before the visuals' readiness, so a missing opponent fails the step even while they
    // still load. Once the simulation is past waiting, the number of players no longer matters
    // here.
    if (state == WorldStateType::WaitForPlayers && room && room->Players.size() < 2) {
        engine::Log::Error(Name() +
                           ": opponent left during load; failing enter tree to roll back to home.");
        return {.Status = BehaviourStatus::Failed};
    }
    if (state == WorldStateType::WaitForPlayers && !root->IsReady()) return {};
    return {.IsResolved = true, .WorldState = state};
}

BehaviourStatus Behaviour_WaitForFightersReady::OnUpdate(GameStateContext&) {
    const Resolution found = TryResolve();
    return found.IsResolved ? BehaviourStatus::Succeeded : found.Status;
}

void Behaviour_WaitForPlayers::OnInitialize(GameStateContext& context) {
    FightWaitBehaviour::OnInitialize(context);
    // Lets the step send the command again if it is run for another fight.
    _sentReadyCommand = false;
}

BehaviourStatus Behaviour_WaitForPlayers::OnUpdate(GameStateContext&) {
    const Resolution found = TryResolve();
    if (!found.IsResolved) return found.Status;
    // The simulation moves on only after this step has kept running for some time, so success is
    // read from its state, not from having sent the command.
    if (found.WorldState != WorldStateType::WaitForPlayers) return BehaviourStatus::Succeeded;
    if (_sentReadyCommand) return BehaviourStatus::Running;
    const auto fight = simulation::Runners::Instance().Find(FIGHT_RUNNER);
    for (const simulation::PlayerRef player : fight->LocalPlayers()) {
        fight->SendCommand(player, std::make_shared<simulation::CommandPlayerReady>());
        // Set inside the loop, so with no local players yet the next update tries again.
        _sentReadyCommand = true;
    }
    return BehaviourStatus::Running;
}

}  // namespace game
