#pragma once

#include <memory>
#include <optional>

#include "game/flow/TrovBehaviour.h"
#include "simulation/model/Enums.h"

namespace simulation {
class RelayClient;
}

/// Steps that wait until a fight can begin. They fail if that has become impossible, because the
/// scene or the simulation is gone or the other player has left.
namespace game {

using RelayClientPtr = std::shared_ptr<simulation::RelayClient>;

class FightWaitBehaviour : public TrovTimedBehaviour {
protected:
    /// `client` is null in an offline fight.
    FightWaitBehaviour(std::string name, RelayClientPtr client);

    struct Resolution {
        bool IsResolved = false;
        simulation::WorldStateType WorldState = simulation::WorldStateType::None;
        /// The status of the step while `IsResolved` is false.
        BehaviourStatus Status = BehaviourStatus::Running;
    };
    Resolution TryResolve() const;

private:
    const RelayClientPtr _client;
};

/// Waits until the arena is loaded and shows the simulation's map.
class Behaviour_WaitForMainScene : public TrovTimedBehaviour {
public:
    Behaviour_WaitForMainScene() : TrovTimedBehaviour("Behaviour_WaitForMainScene") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Loads the additional scenes of the arena, if it has any.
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

/// Waits until the fighters are visible.
class Behaviour_WaitForFightersReady : public FightWaitBehaviour {
public:
    explicit Behaviour_WaitForFightersReady(RelayClientPtr client)
        : FightWaitBehaviour("Behaviour_WaitForFightersReady", std::move(client)) {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Reports that the players on this device are ready, and waits for the others.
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
