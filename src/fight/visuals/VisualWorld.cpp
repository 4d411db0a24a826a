#include "fight/visuals/VisualWorld.h"

#include "simulation/fight/fighters/WorldStates.h"
#include "simulation/model/MatchComponents.h"

namespace fight {

using simulation::WorldStateType;

void VisualWorld::OnPostAwake() {
    _stateMachine = std::make_unique<VisualWorldStateMachine>(*this, VisualWorldStates());
}

void VisualWorld::UpdateVisualEntity(const Frames& frames) {
    const simulation::Frame& f = frames.Shown().Exists(EntityRef()) ? frames.Shown() : *frames.Curr;
    const auto* const machine = f.TryGet<simulation::FSMComponent>(EntityRef());
    if (!machine) return;
    const auto state = static_cast<WorldStateType>(machine->State);
    if (state == _state.Value()) return;
    SwitchState(f, *machine);
    _state.OnNext(state);
}

void VisualWorld::SwitchState(const simulation::Frame& f, const simulation::FSMComponent& machine) {
    const auto context = [&] {
        WorldStateContext context;
        const auto* const states = f.FindAsset(machine.StateMachine);
        const auto* const cinematic = dynamic_cast<const simulation::WorldStateCinematic*>(
            states ? states->GetState(machine.State) : nullptr);
        if (cinematic) context.TimelineName = cinematic->TimelineName;
        if (const auto* now =
                f.TryGet<simulation::WorldStateCinematicContextComponent>(EntityRef())) {
            context.Driver = now->Driver;
        }
        if (const auto* now =
                f.TryGet<simulation::WorldStateWallBreakContextComponent>(EntityRef())) {
            context.Attacker = now->Attacker;
            context.Defender = now->Defender;
        }
        return context;
    };
    switch (static_cast<WorldStateType>(machine.State)) {
        case WorldStateType::Intro:
        case WorldStateType::Intro2:
        case WorldStateType::UltimateCinematic:
            return _stateMachine->SwitchState<VisualWorldStateIntro>(context());
        case WorldStateType::Countdown:
            return _stateMachine->SwitchState<VisualWorldStateCountdown>();
        case WorldStateType::Fight:
            return _stateMachine->SwitchState<VisualWorldStateFight>();
        case WorldStateType::WallBreak:
            return _stateMachine->SwitchState<VisualWorldStateWallBreak>(context());
        case WorldStateType::Outro:
            return _stateMachine->SwitchState<VisualWorldStateOutro>(context());
        case WorldStateType::PostFight:
            return _stateMachine->SwitchState<VisualWorldStatePostFight>();
        default:  // the others show what is there
            return;
    }
}

}  // namespace fight
