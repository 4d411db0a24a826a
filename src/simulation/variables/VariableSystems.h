#pragma once

#include "simulation/core/System.h"
#include "simulation/model/VariableComponents.h"

namespace simulation {

/// Sets the speed of the game to the world's variable `GameSpeedScale`, which a curve may override.
class TimeSystem : public System, public IOnComponentRemoved<TimeModifierCurveComponent> {
public:
    void OnInit(Frame& f) override;
    void Update(Frame& f) override;
    void OnRemoved(Frame& f, EntityRef entity, TimeModifierCurveComponent& curve) override;
};

/// Collects the variable listeners for the current tick, and gives new owners their initial
/// variables.
class VariablesSystem : public System, public IOnComponentAdded<VariableOwnerComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, VariableOwnerComponent& owner) override;
    void OnRollback(Frame& f) override;
};

/// Clears the collected listeners, so that later changes in the tick don't notify them.
class VariableCleanupSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
