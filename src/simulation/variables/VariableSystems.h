#pragma once

#include "simulation/core/System.h"
#include "simulation/model/VariableComponents.h"

namespace simulation {

/// Drives the speed of the game from the world's `GameSpeedScale`, which a curve may change.
class TimeSystem : public System, public IOnComponentRemoved<TimeModifierCurveComponent> {
public:
    void OnInit(Frame& f) override;
    void Update(Frame& f) override;
    void OnRemoved(Frame& f, EntityRef entity, TimeModifierCurveComponent& curve) override;
};

/// Finds the listeners of variables for this tick, and gives new owners their initial variables.
class VariablesSystem : public System, public IOnComponentAdded<VariableOwnerComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, VariableOwnerComponent& owner) override;
    void OnRollback(Frame& f) override;
};

/// Ends the time in which listeners are told.
class VariableCleanupSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
