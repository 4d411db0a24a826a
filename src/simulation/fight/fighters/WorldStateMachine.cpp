/*
 * Finds the state machine of the world entity and offers shortcuts for reading the match phase and
 * for starting the outro.
 */
#include "simulation/fight/fighters/WorldStateMachine.h"

#include "base/Exception.h"
#include "simulation/fight/fighters/TeamUtils.h"

namespace simulation {

void WorldStateMachine::SwitchToIdleState(Frame& f, EntityRef entity) const {
    // A machine without an idle state stays as it is.
    if (!IdleState()) return;
    SwitchState(f, entity, IdleState()->State(), WorldStateWaitForPlayersContextComponent());
}

const WorldStateMachine& WorldStateMachine::Get(const Frame& f, const FSMComponent& fsm) {
    const auto* machine = f.FindAsset(AssetRef<WorldStateMachine>(fsm.StateMachine));
    if (!machine) throw base::InvalidOperationError("The world has no state machine");
    return *machine;
}

WorldStateType WorldStateMachine::GetWorldState(const Frame& f) {
    // `TryGet` lets callers ask for the phase even when there is no state machine.
    const auto* fsm = f.TryGet<FSMComponent>(f.SingletonEntity<WorldComponent>());
    return fsm ? static_cast<WorldStateType>(fsm->State) : WorldStateType::None;
}

void WorldStateMachine::StartOutro(Frame& f, EntityRef winningTeam) {
    const EntityRef driver = TeamUtils::GetMainFighter(f, winningTeam);
    // The outro is played by a fighter, so without one the match goes straight to its end.
    if (!driver) return SwitchState(f, WorldStateType::PostFight);
    SwitchState(f, WorldStateType::Outro, WorldStateCinematicContextComponent{.Driver = driver});
}

}  // namespace simulation
