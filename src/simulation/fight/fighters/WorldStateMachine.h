#pragma once

#include "simulation/fight/fighters/FSMStateMachine.h"
#include "simulation/model/Enums.h"
#include "simulation/model/MatchComponents.h"

namespace simulation {

/// Controls the phases of the match, from waiting for the players to the end. It runs on the world
/// entity.
class WorldStateMachine : public FSMStateMachine {
public:
    OBJECT_FIELDS(WorldStateMachine, FSMStateMachine)
    using FSMStateMachine::SwitchState;

    void SwitchToIdleState(Frame& f, EntityRef entity) const override;

    /// Throws if the entity runs another kind of machine.
    static const WorldStateMachine& Get(const Frame& f, const FSMComponent& fsm);
    /// Returns `None` if the simulation has no match.
    static WorldStateType GetWorldState(const Frame& f);
    /// The context must be of the type that the target state uses; see WorldStates.h.
    template <class T = WorldStateContextComponent>
    static void SwitchState(Frame& f, WorldStateType state, const T& context = {}) {
        const EntityRef world = f.SingletonEntity<WorldComponent>();
        Get(f, f.Get<FSMComponent>(world))
            .SwitchState(f, world, static_cast<int32_t>(state), context);
    }
    /// Starts the winning team's outro, or ends the match if that team has no main fighter.
    static void StartOutro(Frame& f, EntityRef winningTeam);
};
using WorldStateMachineSystem = FSMSystem<WorldStateMachine>;

}  // namespace simulation
