/*
 * Carries out the state switches of fighters and updates their current states. Requests go into a
 * queue shared by all fighters, so a switch requested by enter or exit code runs after the one in
 * progress instead of inside it. Each switch leaves two temporary components: one lasts for that
 * switch only, the other collects all switches until a separate system reports them as a single
 * change. The state assets are shared, while a fighter's own data is the context in its component.
 */
#include "simulation/fight/fighters/FighterStateMachine.h"

#include "base/Exception.h"
#include "base/ScopeGuard.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/SimulationConfig.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

void FighterState::Enter(Frame& f, FighterStateContext& context) const {
    // Set before `OnEnter`, so the state can already measure from where it began.
    context.StartPosition = f.Get<Transform3D>(context.Owner).Position;
    OnEnter(f, context);
}

void FighterStateMachine::Loaded(AssetDatabase& assets) {
    for (const AssetRef<FighterState> reference : States) {
        const FighterState* state = assets.Find(reference);
        if (!state) continue;
        const FighterState*& registered = _states.at(static_cast<size_t>(state->StateType));
        // A duplicate is an error rather than an override, since the order of the asset list would
        // otherwise decide which state is used.
        if (registered) {
            throw base::FormatError("FighterStateMachine - trying to register " +
                                    base::TextOf(state->StateType) + " twice.");
        }
        registered = state;
    }
}

const FighterState* FighterStateMachine::GetState(FightingEntityState state) const {
    const auto index = static_cast<size_t>(state);
    // The range check also covers negative values, which become huge when cast to `size_t`.
    return index < _states.size() ? _states[index] : nullptr;
}

// If entering B requests C, the queue is B, C: the inner call only adds C and returns, the outer
// loop finishes B and then switches from B to C. Callers inside enter or exit code must therefore
// not expect the new state right after this call.
void FighterStateMachine::SwitchState(Frame& f, EntityRef fighter, FightingEntityState target,
                                      const FighterStateContext& context) const {
    auto& switches = f.Service<FighterStateSwitches>();
    switches.Waiting.push_back({fighter, target, context});
    if (switches.IsSwitching) return;
    switches.IsSwitching = true;
    // Runs on exceptions too. Otherwise the flag would stay set and later requests would be queued
    // but never carried out.
    const base::ScopeGuard guard([&switches] {
        switches.Waiting.clear();
        switches.IsSwitching = false;
    });
    // The queue may grow during the loop, which would invalidate iterators and references. That is
    // why it goes by index and copies each entry.
    for (size_t i = 0; i < switches.Waiting.size(); ++i) {
        const FighterStateSwitches::Switch next = switches.Waiting[i];
        CarryOut(f, next.Fighter, next.Target, next.Context);
    }
}

void FighterStateMachine::CarryOut(Frame& f, EntityRef fighter, FightingEntityState target,
                                   const FighterStateContext& context) const {
    auto& machine = f.Get<FighterStateMachineComponent>(fighter);
    const FightingEntityState from = machine.State;
    f.Set(fighter, FighterStateMachineTransitionTempComponent{from, target});
    if (auto* buffered = f.TryGet<FighterStateMachineBufferedTransitionTempComponent>(fighter)) {
        // Only the target is updated, so the origin remains that of the first switch: Idle to
        // Attack to HitReact is reported as Idle to HitReact.
        buffered->ToState = target;
    } else {
        f.Set(fighter, FighterStateMachineBufferedTransitionTempComponent{from, target});
    }
    if (from != FightingEntityState::None) {
        // The old state exits with its own context, which is replaced only further down.
        if (const FighterState* state = GetState(from)) state->OnExit(f, machine.Context);
        machine.PreviousState = from;
    }
    if (const FighterState* state = GetState(target)) {
        machine.State = target;
        machine.Context = context;
        // The copied context may come from another fighter or have no owner, so the owner is
        // always set here.
        machine.Context.Owner = fighter;
        state->Enter(f, machine.Context);
        if (auto* event = f.Event<EventFighterStateChange>()) {
            event->Entity = fighter;
            event->State = target;
            event->Previous = from;
        }
    }
    f.Remove<FighterStateMachineTransitionTempComponent>(fighter);
}

void FighterStateMachine::DoUpdate(Frame& f, EntityRef fighter,
                                   FighterStateMachineComponent& machine) const {
    if (const FighterState* state = GetState(machine.State)) {
        // A state that has already switched by itself is left alone, even if it returns false.
        if (state->OnUpdate(f, machine.Context) || machine.State != state->StateType) return;
    }
    // Reached if the state ended without choosing a successor, or if the current state has no
    // asset. Idle receives the old context.
    FightingUtils::SwitchState(f, fighter, FightingEntityState::Idle, machine.Context);
}

void FighterStateMachineSystem::Update(Frame& f) {
    for (auto [entity, machine] :
         f.Filter<FighterStateMachineComponent>(Without<FreezeComponent>{})) {
        f.FindAsset(machine.StateMachine)->DoUpdate(f, entity, machine);
    }
}

void FighterStateMachineSystem::SwitchState(Frame& f, EntityRef entity,
                                            FighterStateMachineComponent& machine,
                                            FightingEntityState state,
                                            const FighterStateContext& context) {
    f.FindAsset(machine.StateMachine)->SwitchState(f, entity, state, context);
}

void FighterStateMachineSystem::OnAdded(Frame& f, EntityRef entity,
                                        FighterStateMachineComponent& machine) {
    // The asset comes from the configuration and overwrites whatever the component held. A missing
    // one fails here, so the updates can use it without a check.
    machine.StateMachine = f.Context().SimulationConfig<SimulationConfig>().FighterStateMachine;
    if (!f.FindAsset(machine.StateMachine)) {
        throw base::InvalidOperationError("FighterStateMachine is null");
    }
    machine.Context.Owner = entity;
}

void BufferedFighterStateMachineTransitionSystem::Update(
    Frame& f, EntityRef entity, FighterStateMachineBufferedTransitionTempComponent& transition) {
    // This is a copy, so the values don't depend on the component, which is removed below.
    const auto [from, to] = transition;
    // A round trip such as Idle to Attack to Idle counts as no change: neither the variables nor
    // the signal show it.
    if (from != to) {
        Variables(f).SetVariable(f, entity, VariableConstants::PreviousStateBuffered,
                                 FP(static_cast<int32_t>(from)));
        Variables(f).SetVariable(f, entity, VariableConstants::CurrentStateBuffered,
                                 FP(static_cast<int32_t>(to)));
        f.Signal(&IOnFighterStateSwitchBuffered::OnFighterStateSwitchBuffered, entity, from, to);
    }
    // Removed even without a change, so that the next switch starts with a new origin.
    f.Remove<FighterStateMachineBufferedTransitionTempComponent>(entity);
}

}  // namespace simulation
