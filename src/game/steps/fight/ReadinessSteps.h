#pragma once

#include <memory>
#include <optional>

#include "game/steps/TrovBehaviour.h"
#include "simulation/model/Enums.h"

namespace simulation {
class RelayClient;
}

/// Wait until a fight can begin. They fail when it never will: its scene or its simulation is gone,
/// or the other player left.
namespace game {

using RelayClientPtr = std::shared_ptr<simulation::RelayClient>;

class FightWaitBehaviour : public TrovTimedBehaviour {
protected:
    /// `client` is null for a fight on this device alone.
    FightWaitBehaviour(std::string name, RelayClientPtr client);

    struct Resolution {
        bool IsResolved = false;
        simulation::WorldStateType WorldState = simulation::WorldStateType::None;
        BehaviourStatus Status = BehaviourStatus::Running;  ///< of the step until it is resolved
    };
    Resolution TryResolve() const;

private:
    const RelayClientPtr _client;
};

/// Until the simulation has a world.
class Behaviour_WaitForFightersReady : public FightWaitBehaviour {
public:
    explicit Behaviour_WaitForFightersReady(RelayClientPtr client)
        : FightWaitBehaviour("Behaviour_WaitForFightersReady", std::move(client)) {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Says that this device's players are ready, and waits for the others.
class Behaviour_WaitForPlayers : public FightWaitBehaviour {
public:
    explicit Behaviour_WaitForPlayers(RelayClientPtr client)
        : FightWaitBehaviour("Behaviour_WaitForPlayers", std::move(client)) {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    bool _sentReadyCommand = false;
};

}  // namespace game
