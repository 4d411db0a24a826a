#include "game/steps/fight/ReadinessSteps.h"

#include "engine/device/Log.h"
#include "fight/session/GameBehaviour.h"
#include "game/steps/fight/SimulationSteps.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/model/FightCommands.h"
#include "simulation/session/Relay.h"
#include "simulation/session/Runners.h"

namespace game {

using simulation::WorldStateType;

FightWaitBehaviour::FightWaitBehaviour(std::string name, RelayClientPtr client)
    : TrovTimedBehaviour(std::move(name), client ? "ID_COMMON_BOOT_BASE_WAIT_PLAYERS"
                                                 : "ID_COMMON_BOOT_BASE_STARTING_MATCH"),
      _client(std::move(client)) {}

FightWaitBehaviour::Resolution FightWaitBehaviour::TryResolve() const {
    const auto fight = simulation::Runners::Instance().Find(FIGHT_RUNNER);
    if (!fight::GameBehaviour::Instance() || !fight) return {.Status = BehaviourStatus::Failed};
    const WorldStateType state =
        simulation::WorldStateMachine::GetWorldState(*fight->PredictedFrame());
    if (state == WorldStateType::None) return {};
    const simulation::RelayRoom* const room = _client ? _client->CurrentRoom() : nullptr;
    if (state == WorldStateType::WaitForPlayers && room && room->Players.size() < 2) {
        engine::Log::Error(Name() +
                           ": opponent left during load; failing enter tree to roll back to home.");
        return {.Status = BehaviourStatus::Failed};
    }
    return {.IsResolved = true, .WorldState = state};
}

BehaviourStatus Behaviour_WaitForFightersReady::OnUpdate(GameStateContext&) {
    const Resolution found = TryResolve();
    return found.IsResolved ? BehaviourStatus::Succeeded : found.Status;
}

void Behaviour_WaitForPlayers::OnInitialize(GameStateContext& context) {
    FightWaitBehaviour::OnInitialize(context);
    _sentReadyCommand = false;
}

BehaviourStatus Behaviour_WaitForPlayers::OnUpdate(GameStateContext&) {
    const Resolution found = TryResolve();
    if (!found.IsResolved) return found.Status;
    if (found.WorldState != WorldStateType::WaitForPlayers) return BehaviourStatus::Succeeded;
    if (_sentReadyCommand) return BehaviourStatus::Running;
    const auto fight = simulation::Runners::Instance().Find(FIGHT_RUNNER);
    for (const simulation::PlayerRef player : fight->LocalPlayers()) {
        fight->SendCommand(player, std::make_shared<simulation::CommandPlayerReady>());
        _sentReadyCommand = true;
    }
    return BehaviourStatus::Running;
}

}  // namespace game
