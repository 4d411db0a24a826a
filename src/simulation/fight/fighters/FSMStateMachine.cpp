/*
 * Moves an entity between states known by integer IDs and updates the current one. A switch runs
 * through `Leave`, the new state's `Enter` and then `Announce`, and the temporary transition
 * component exists from the first to the last of them, so that code on either side can read both
 * ends of the switch. The lookup tables are built once from the asset list. What differs between
 * entities is in their components.
 */
#include "simulation/fight/fighters/FSMStateMachine.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "simulation/core/Log.h"
#include "simulation/model/Events.h"
#include "simulation/model/Signals.h"

namespace simulation {

void FSMStateMachine::Loaded(AssetDatabase& assets) {
    for (const AssetRef<FSMState> reference : States) {
        const FSMState* state = assets.Find(reference);
        if (!state) continue;
        _states[state->State()] = state;
        if (!state->IsIdle()) continue;
        // The first idle state in the list wins. A later one is still registered under its ID and
        // can be entered explicitly.
        if (_idleState) {
            Log::Error(
                "BehaviourStateMachine.RegisterIdleState() -  idle state already registered!");
        } else {
            _idleState = state;
        }
    }
}

const FSMState* FSMStateMachine::GetState(int32_t id) const {
    const auto found = _states.find(id);
    return found == _states.end() ? nullptr : found->second;
}

bool FSMStateMachine::IsInIdleState(const FSMComponent& fsm) const {
    if (!_idleState) throw base::InvalidOperationError("No idle state in " + Path);
    return fsm.State == _idleState->State();
}

void FSMStateMachine::LogNoSwitch(int32_t toState, const FSMState* found) {
    Log::Error(base::CompositeFormat(found ? "FSMStateMachine: cannot transition to [{0}] - with "
                                             "invalid context!"
                                           : "FSMStateMachine: cannot transition to [{0}] - it has "
                                             "no state asset!",
                                     toState));
}

void FSMStateMachine::Leave(Frame& f, EntityRef entity, FSMComponent& fsm, int32_t toState) const {
    f.Set(entity, FSMTransitionTempComponent{fsm.State, toState});
    // The ID changes only after the exit, so the old state still finds itself in `fsm.State`. On
    // an entity's first switch the ID is 0, which no state may have, so nothing is exited.
    if (const FSMState* state = GetState(fsm.State)) state->Exit(f, fsm);
    fsm.State = toState;
}

void FSMStateMachine::Announce(Frame& f, EntityRef entity, int32_t toState, int32_t previous) {
    f.Signal(&IOnFSMStateChange::OnFSMStateChange, entity, toState, previous);
    if (auto* event = f.Event<EventFSMStateChange>()) {
        event->Entity = entity;
        event->State = toState;
        event->Previous = previous;
    }
    f.Remove<FSMTransitionTempComponent>(entity);
}

void FSMStateMachine::DoUpdate(Frame& f, EntityRef entity, FSMComponent& fsm) const {
    if (fsm.State == 0) return SwitchToIdleState(f, entity);
    // The update may itself switch states, so the ID is kept for comparison. If state 3 switches
    // to 5 and returns false, 5 differs from 3 and the entity stays in 5.
    const int32_t state = fsm.State;
    const FSMState* current = GetState(state);
    if (current && !current->DoUpdate(f, fsm) && fsm.State == state) SwitchToIdleState(f, entity);
}

}  // namespace simulation
