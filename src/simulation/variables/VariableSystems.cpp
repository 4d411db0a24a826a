/*
 * Drives the speed of the game from a variable on the world entity and ties the listener index to
 * the tick. A running curve covers the speed with one stack entry that it updates, so the value
 * set underneath returns once the entry is removed.
 */
#include "simulation/variables/VariableSystems.h"

#include "simulation/model/FPCurve.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/variables/InitialVariables.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

void TimeSystem::OnInit(Frame& f) {
    Variables(f).SetVariable(f, f.SingletonEntity<WorldComponent>(),
                             VariableConstants::GameSpeedScale, FP(1));
}

void TimeSystem::Update(Frame& f) {
    VariablesService& variables = Variables(f);
    const EntityRef world = f.SingletonEntity<WorldComponent>();
    if (auto* component = f.TryGet<TimeModifierCurveComponent>(world)) {
        const FPCurve* curve = f.FindAsset(component->Curve);
        const FP scale = curve ? Clamp01(curve->Curve.Evaluate(component->Time)) : FP(1);
        if (component->StackEntity) {
            variables.ChangeStackValue(f, component->StackEntity, scale);
        } else {
            component->StackEntity =
                variables.AddStack(f, world, VariableConstants::GameSpeedScale, scale, 1);
        }
        // Uses the unscaled step. With the scaled one, a curve that reaches 0 would stop its own
        // clock and never end.
        component->Time += f.Context().OriginalDT;
        if (!curve || component->Time > curve->Curve.EndTime()) {
            f.Remove<TimeModifierCurveComponent>(world);
        }
    }
    const FP speed = Clamp01(variables.GetFloat(f, world, VariableConstants::GameSpeedScale));
    f.Globals().DeltaTime = f.Context().OriginalDT * speed;
    f.Globals().TimeModifier = speed;
}

void TimeSystem::OnRemoved(Frame& f, EntityRef, TimeModifierCurveComponent& curve) {
    // There is no stack entry yet if the component is removed before its first update.
    if (f.Exists(curve.StackEntity)) Variables(f).RemoveStack(f, curve.StackEntity);
}

void VariablesSystem::Update(Frame& f) { Variables(f).FindListeners(f); }

void VariablesSystem::OnAdded(Frame& f, EntityRef entity, VariableOwnerComponent& owner) {
    const InitialVariables* initial = f.FindAsset(owner.InitialVariables);
    if (!initial) return;
    for (const InitialVariableAssignment& assignment : initial->Variables) {
        // The null owner leaves a loaded array unowned, so SetVariable can claim it without a
        // copy.
        Variables(f).SetVariable(f, entity, assignment.Name, assignment.Value.Load(f, {}));
    }
}

void VariablesSystem::OnRollback(Frame& f) { Variables(f).Reset(); }

void VariableCleanupSystem::Update(Frame& f) { Variables(f).Reset(); }

}  // namespace simulation
