/*
 * Follows the state of the match in the simulation and passes changes on to the visual state
 * machine, the renderer's global sub-state and the observable state. `UpdateVisualEntity` does
 * nothing while both the state and its driver stay the same. Otherwise it enters the visual state
 * first and notifies the subscribers last, so that they find the rest already updated.
 * `OnPostAwake` must have run before, as it creates the state machine.
 */
#include "fight/visuals/VisualWorld.h"

#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "render/pipeline/MxRendererWorldContext.h"
#include "simulation/fight/fighters/WorldStates.h"
#include "simulation/model/MatchComponents.h"

namespace fight {

using simulation::WorldStateType;

void VisualWorld::OnPostAwake() {
    _stateMachine = std::make_unique<VisualWorldStateMachine>(*this, VisualWorldStates());
}

void VisualWorld::UpdateVisualEntity(const Frames& frames) {
    // The displayed frame may lack this entity, in which case the current frame is used.
    const simulation::Frame& f = frames.Shown().Exists(EntityRef()) ? frames.Shown() : *frames.Curr;
    const auto* const machine = f.TryGet<simulation::FSMComponent>(EntityRef());
    if (!machine) return;
    const auto state = static_cast<WorldStateType>(machine->State);
    const auto* const cinematic =
        f.TryGet<simulation::WorldStateCinematicContextComponent>(EntityRef());
    const simulation::EntityRef driver = cinematic ? cinematic->Driver : simulation::EntityRef();
    const bool isSame = state == _state.Value();
    // A rollback can keep the state but change its driver.
    if (isSame && driver == _driver) return;
    SwitchState(f, *machine);
    SetRendererSubState(state, driver);
    _driver = driver;
    // A new driver in the same state enters the visuals again, but subscribers hear nothing
    // because the state itself is unchanged.
    if (!isSame) _state.OnNext(state);
}

void VisualWorld::SetRendererSubState(WorldStateType state, simulation::EntityRef driver) {
    using enum render::MxRendererWorldSubStateId;
    auto& shown = render::MxRendererWorldContext::SubStateId;
    // The side is stored because `PostFight` reuses the one found by the outro. If an entity on
    // the right drives the outro, `FightOutroRight` is followed by `FightPostFightRight`.
    // Resetting it here keeps the side of an earlier outro from returning.
    if (state == WorldStateType::Fight) _outroSide = PlayerSide::Left;
    if (state == WorldStateType::Outro) {
        const GameBehaviour* const fight = GameBehaviour::Instance();
        const auto* const entity =
            fight ? fight->EntityManager()->GetVisualEntity(driver) : nullptr;
        _outroSide = entity ? entity->Side() : PlayerSide::Left;
    }
    // The results screen isn't replaced by changes of state. The side above is still updated, so
    // it is right once another sub-state can be shown.
    if (shown == FightResultsScreen) return;
    const bool isLeft = _outroSide == PlayerSide::Left;
    switch (state) {
        case WorldStateType::WaitForPlayers:
        case WorldStateType::Countdown:
            shown = FightPreStart;
            break;
        case WorldStateType::Intro:
            shown = FightIntroLeft;
            break;
        case WorldStateType::Intro2:
            shown = FightIntroRight;
            break;
        case WorldStateType::Outro:
            shown = isLeft ? FightOutroLeft : FightOutroRight;
            break;
        case WorldStateType::PostFight:
            shown = isLeft ? FightPostFightLeft : FightPostFightRight;
            break;
        default:
            // This includes the wall break and the ultimate cinematic, which count as part of the
            // fight.
            shown = Fight;
    }
}

void VisualWorld::SwitchState(const simulation::Frame& f, const simulation::FSMComponent& machine) {
    // A lambda, so that the asset and the components are looked up only for states that take a
    // context.
    const auto context = [&] {
        WorldStateContext context;
        const auto* const states = f.FindAsset(machine.StateMachine);
        // The timeline's name comes from the definition of the state in the asset, while the
        // entities below come from the frame.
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
        default:  // the other states have no visuals of their own
            // The previous visual state stays active, so its `OnExit` runs only when a state with
            // visuals follows.
            return;
    }
}

}  // namespace fight
