#pragma once

#include "base/Observable.h"
#include "fight/visuals/VisualEntityBase.h"
#include "fight/visuals/states/VisualWorldStates.h"
#include "simulation/model/Enums.h"
#include "simulation/model/MessageComponents.h"

namespace fight {

/// The match as a whole. It has no body of its own.
class VisualWorld final : public VisualEntityBase {
public:
    OBJECT_FIELDS(VisualWorld, VisualEntityBase)

    bool IsSingleton() const override { return true; }
    bool UsePools() const override { return false; }

    /// What the match does in the shown frame; `None` before the first one.
    simulation::WorldStateType GetSimState() const { return _state.Value(); }
    const base::Observable<simulation::WorldStateType>& States() const { return _state; }

    /// How often the picture has jumped, at the end of cinematics.
    int Cuts() const { return _cuts; }
    void Cut() { ++_cuts; }

    void UpdateVisualEntity(const Frames& frames) override;

protected:
    void OnPostAwake() override;

private:
    void SwitchState(const simulation::Frame& f, const simulation::FSMComponent& machine);
    /// Tells the renderer who is shown.
    void SetRendererSubState(simulation::WorldStateType state, simulation::EntityRef driver);

    std::unique_ptr<VisualWorldStateMachine> _stateMachine;
    base::BehaviorSubject<simulation::WorldStateType> _state;
    simulation::EntityRef _driver;  // whose state it is
    int _cuts = 0;
    PlayerSide _outroSide = PlayerSide::Left;
};

}  // namespace fight
