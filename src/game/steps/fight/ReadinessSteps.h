#pragma once

#include <memory>
#include <optional>

#include "game/flow/TrovBehaviour.h"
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

/// Until the arena is there and shows the simulation's map.
class Behaviour_WaitForMainScene : public TrovTimedBehaviour {
public:
    Behaviour_WaitForMainScene() : TrovTimedBehaviour("Behaviour_WaitForMainScene") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Opens the further scenes of the arena, if it has any.
class Behaviour_LoadSubScenes : public TrovTimedBehaviour {
public:
    Behaviour_LoadSubScenes() : TrovTimedBehaviour("Behaviour_LoadSubScenes") {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

class Behaviour_UnloadSubScenes : public TrovTimedBehaviour {
public:
    Behaviour_UnloadSubScenes() : TrovTimedBehaviour("Behaviour_UnloadSubScenes") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Until the fighters are shown.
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
