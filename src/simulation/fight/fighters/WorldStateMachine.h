#pragma once

#include "simulation/fight/fighters/FSMStateMachine.h"
#include "simulation/model/Enums.h"
#include "simulation/model/MatchComponents.h"

namespace simulation {

/// Leads the match from waiting for the players to its end. The world entity runs it.
class WorldStateMachine : public FSMStateMachine {
public:
    OBJECT_FIELDS(WorldStateMachine, FSMStateMachine)
    using FSMStateMachine::SwitchState;

    void SwitchToIdleState(Frame& f, EntityRef entity) const override;

    /// An error if the entity runs another kind of machine.
    static const WorldStateMachine& Get(const Frame& f, const FSMComponent& fsm);
    /// `None` in a simulation without a match.
    static WorldStateType GetWorldState(const Frame& f);
    /// The context must be the target state's: see WorldStates.h.
    template <class T = WorldStateContextComponent>
    static void SwitchState(Frame& f, WorldStateType state, const T& context = {}) {
        const EntityRef world = f.SingletonEntity<WorldComponent>();
        Get(f, f.Get<FSMComponent>(world))
            .SwitchState(f, world, static_cast<int32_t>(state), context);
    }
    /// Shows the winners, or ends the match if they have nobody to show.
    static void StartOutro(Frame& f, EntityRef winningTeam);
};
using WorldStateMachineSystem = FSMSystem<WorldStateMachine>;

}  // namespace simulation
