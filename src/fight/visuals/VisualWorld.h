#pragma once

#include "base/Observable.h"
#include "fight/visuals/VisualEntityBase.h"
#include "fight/visuals/states/VisualWorldStates.h"
#include "simulation/model/Enums.h"
#include "simulation/model/MessageComponents.h"

namespace fight {

/// The match as a whole. It isn't visible itself.
class VisualWorld final : public VisualEntityBase {
public:
    OBJECT_FIELDS(VisualWorld, VisualEntityBase)

    bool IsSingleton() const override { return true; }
    bool UsePools() const override { return false; }

    /// Returns the state of the match in the displayed frame, or `None` before the first frame.
    simulation::WorldStateType GetSimState() const { return _state.Value(); }
    const base::Observable<simulation::WorldStateType>& States() const { return _state; }

    /// Returns how often the view has jumped, as it does at the end of each cinematic.
    int Cuts() const { return _cuts; }
    void Cut() { ++_cuts; }

    void UpdateVisualEntity(const Frames& frames) override;

protected:
    void OnPostAwake() override;

private:
    void SwitchState(const simulation::Frame& f, const simulation::FSMComponent& machine);
    /// Tells the renderer which phase of the match is shown, and for which side.
    void SetRendererSubState(simulation::WorldStateType state, simulation::EntityRef driver);

    std::unique_ptr<VisualWorldStateMachine> _stateMachine;
    base::BehaviorSubject<simulation::WorldStateType> _state;
    simulation::EntityRef _driver;  // the entity that the state is about
    int _cuts = 0;
    PlayerSide _outroSide = PlayerSide::Left;
};

}  // namespace fight
