/*
 * Writes variables and data flows, once in the action nodes and for the length of an activation in
 * the state nodes. A state node keeps in its component what cleanup needs, so cleanup doesn't
 * depend on ports that may have changed since. Writing a variable can run listeners that end the
 * node or change its target in the middle of a method. State is therefore stored before such a
 * call, and checked again or no longer used after it.
 */
#include "simulation/scripts/nodes/VariableNodes.h"

#include <algorithm>

#include "base/ScopeGuard.h"
#include "simulation/scripts/runtime/Listeners.h"
#include "simulation/variables/DataFlow.h"

namespace simulation {

void SetVariableNode::Execute(ExecutionContext& ctx) const {
    const EntityRef entity = ctx.GetEntity(Entity);
    Variables(ctx.F).SetVariable(ctx.F, entity, VariableName, ctx.GetValue(Value));
    // The flow continues after the write, so the nodes that follow run with the change in place.
    ctx.Flow(Out);
}

void SetVariableBaseNode::Execute(ExecutionContext& ctx) const {
    const EntityRef entity = ctx.GetEntity(Entity);
    Variables(ctx.F).SetVariableBase(ctx.F, entity, Variable, ctx.GetFP(Value));
    ctx.Flow(Out);
}

void ModifyResourceNode::Execute(ExecutionContext& ctx) const {
    const EntityRef entity = ctx.GetEntity(Entity);
    VariablesService& variables = Variables(ctx.F);
    // A current value of 80 and an amount of -30 write 50. No limits are applied to the sum here.
    variables.SetVariable(ctx.F, entity, Variable,
                          variables.GetFloat(ctx.F, entity, Variable) + ctx.GetFP(Amount));
    ctx.Flow(Out);
}

void StackNode::AddStack(ExecutionContext& ctx, EntityRef stateEntity, EntityRef target) const {
    Frame& f = ctx.F;
    // Stored before the stack is added, so that a listener that comes back to this node finds the
    // new target. The empty `StackEntity` marks that no stack is recorded yet.
    f.Set(stateEntity, ActiveStackNodeComponent{.Target = target});
    if (!f.Exists(target)) return;
    const EntityRef stack =
        Variables(f).AddStack(f, target, Variable, ctx.GetValue(Value), Priority);
    // Fetched again after the call, because listeners may have removed or replaced the component.
    auto* state = f.TryGet<ActiveStackNodeComponent>(stateEntity);
    // If a listener switches from a first target to a second during the call, the nested
    // `AddStack` records the second, and this call must drop its own stack. If the target went
    // there and back, it matches again, but the nested call has already filled `StackEntity`, so
    // this stack is dropped as well.
    if (state && !state->StackEntity && state->Target == target) {
        state->StackEntity = stack;
    } else {
        Variables(f).RemoveStack(f, stack);  // meanwhile, the node has ended or changed its target
    }
}

// Begins even if the target doesn't exist. The node then holds no stack until its target changes
// to an existing entity.
bool StackNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    AddStack(ctx, stateEntity, ctx.GetEntity(Target));
    return true;
}

void StackNode::OnTargetChanged(ExecutionContext& ctx, EntityRef stateEntity) const {
    const EntityRef target = ctx.GetEntity(Target);
    // This must be a copy, since `AddStack` overwrites the component and the old stack is still
    // needed afterwards.
    const auto old = ctx.F.Get<ActiveStackNodeComponent>(stateEntity);
    if (target == old.Target) return;
    // Should the node end during this call, cleanup no longer knows the old stack. The next line
    // removes it from the copy regardless.
    AddStack(ctx, stateEntity, target);
    if (ctx.F.Exists(old.StackEntity)) Variables(ctx.F).RemoveStack(ctx.F, old.StackEntity);
}

void StackNode::OnValueChanged(ExecutionContext& ctx, EntityRef stateEntity) const {
    const EntityRef stack = ctx.F.Get<ActiveStackNodeComponent>(stateEntity).StackEntity;
    // Without a stack there is nothing to update, and a later `AddStack` reads the value anew.
    if (ctx.F.Exists(stack)) Variables(ctx.F).ChangeStackValue(ctx.F, stack, ctx.GetValue(Value));
}

void StackNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                              ActiveStackNodeComponent& state) const {
    // If the target was destroyed, the stacked value no longer exists either.
    if (ctx.F.Exists(state.StackEntity)) Variables(ctx.F).RemoveStack(ctx.F, state.StackEntity);
}

void ApplyVariableModifierStateNode::Modify(Frame& f, const State& state, FP additive,
                                            FP multiplicative) const {
    // Skips changes without effect. The target must be checked on each call because it may be
    // destroyed while the node is active, and reverting also goes through here.
    if ((additive == 0 && multiplicative == 0) || !f.Exists(state.Target)) return;
    Variables(f).ModifyVariable(f, state.Target, Variable, additive, multiplicative);
}

bool ApplyVariableModifierStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    // Amounts without a value count as 0. They are kept in the state because later changes and the
    // cleanup must start from what was applied, not from what the ports return by then.
    const State state{
        .AdditiveModifier = ctx.TryGetFP(AdditiveModifier).value_or(FP(0)),
        .MultiplicativeModifier = ctx.TryGetFP(MultiplicativeModifier).value_or(FP(0)),
        .Target = ctx.GetEntity(Target),
        .MaxNumberOfHits = ctx.TryGetFP(MaxHitCount).value_or(FP(0))};
    if (!ctx.F.Exists(state.Target)) return false;
    // Stored before the variable changes: if a listener of the change ends the node, cleanup finds
    // the amounts to revert.
    ctx.F.Set(stateEntity, state);
    Modify(ctx.F, state, state.AdditiveModifier, state.MultiplicativeModifier);
    return true;
}

void ApplyVariableModifierStateNode::OnTargetChanged(ExecutionContext& ctx,
                                                     EntityRef stateEntity) const {
    const EntityRef target = ctx.GetEntity(Target);
    auto& state = ctx.F.Get<State>(stateEntity);
    if (target == state.Target) return;
    // Change the new target first: a listener of that change may end the node, which then reverts
    // only the new target. The old one is always reverted below.
    const State old = state;
    state.Target = target;
    Modify(ctx.F, state, old.AdditiveModifier, old.MultiplicativeModifier);
    // Uses the copy because the component may have been removed during the call above.
    Modify(ctx.F, old, -old.AdditiveModifier, -old.MultiplicativeModifier);
}

void ApplyVariableModifierStateNode::OnAdditiveAmountChanged(ExecutionContext& ctx,
                                                             EntityRef stateEntity) const {
    auto& state = ctx.F.Get<State>(stateEntity);
    // Applies just the difference: going from 5 to 8 modifies the variable by 3. The stored amount
    // thus stays equal to the total applied, which cleanup relies on.
    const FP old = std::exchange(state.AdditiveModifier, ctx.GetFP(AdditiveModifier));
    Modify(ctx.F, state, state.AdditiveModifier - old, 0);
}

void ApplyVariableModifierStateNode::OnMultiplicativeAmountChanged(ExecutionContext& ctx,
                                                                   EntityRef stateEntity) const {
    auto& state = ctx.F.Get<State>(stateEntity);
    const FP old = std::exchange(state.MultiplicativeModifier, ctx.GetFP(MultiplicativeModifier));
    // Multiplicative amounts add up as well, so a change from 0.2 to 0.5 is passed on as 0.3 and
    // not as a ratio.
    Modify(ctx.F, state, 0, state.MultiplicativeModifier - old);
}

void ApplyVariableModifierStateNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                                   State& state) const {
    // One call reverts the earlier changes together: after 5 and then 3 more, the state holds 8,
    // and -8 is applied.
    Modify(ctx.F, state, -state.AdditiveModifier, -state.MultiplicativeModifier);
}

bool ChaseVarNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    Frame& f = ctx.F;
    VariablesService& variables = Variables(f);
    const EntityRef target = ctx.GetEntity(TargetEntity);
    const auto initial = ctx.TryGetValue(InitialValue);
    // Without an initial value, the chase starts at the variable's current value and writes
    // nothing yet.
    const FP start = initial ? initial->GetFP() : variables.GetFloat(f, target, OutputVariable);
    const EntityRef listener =
        variables.AddListener(f, target, OutputVariable, &DynamicListener<ChaseVarListener>(f));
    SetListener(ctx, listener, stateEntity);
    // The state must exist before the first write, whose listeners may look it up. It also keeps
    // the listener entity for cleanup.
    f.Set(stateEntity,
          ActiveChaseVarNodeComponent{.CurrentValue = start, .ChaseVarListenerEntity = listener});
    if (initial) Write(ctx, stateEntity, *initial);
    return true;
}

void ChaseVarNode::OnReEntry(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (!ResetOnReEntry) return;
    // Unlike in `TryBegin`, a missing initial value restarts from 0 and not from the variable's
    // current value.
    const TrovVariable initial = ctx.TryGetValue(InitialValue).value_or(FP(0));
    auto& state = ctx.F.Get<ActiveChaseVarNodeComponent>(stateEntity);
    state.CurrentValue = initial.GetFP();
    state.TimeElapsed = 0;
    // Comes last because listeners may end the node, after which `state` must not be used.
    Write(ctx, stateEntity, initial);
}

void ChaseVarNode::HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                                ActiveChaseVarNodeComponent& state) const {
    Frame& f = ctx.F;
    // `Finished` keeps a node that remains active after its arrival from writing again or firing
    // `OnFinished` twice.
    if (state.Finished || (AffectedByPauses && f.Globals().PauseStatusEffectsCount > 0)) return;
    const FP dt = IgnoreTimeModifier ? f.Context().OriginalDT : f.DeltaTime();
    state.TimeElapsed += dt;
    const bool hasArrived = Advance(ctx, state, dt);
    // Set before the write, since the component may be gone afterwards. The lines below use the
    // local copy for the same reason.
    state.Finished = hasArrived;
    Write(ctx, stateEntity, state.CurrentValue);
    // A listener of the write may have ended the node, which then must not fire or shut down
    // again.
    if (!hasArrived || !IsActive(f, stateEntity)) return;
    ctx.Flow(OnFinished);
    if (!RemainActiveAfterComplete) ShutdownRecursive(ctx, StateShutdownReason::Ended);
}

bool ChaseVarNode::Advance(ExecutionContext& ctx, ActiveChaseVarNodeComponent& state, FP dt) const {
    const auto target = ctx.TryGetFP(TargetValue);
    const auto duration = ctx.TryGetFP(Duration);
    const auto rate = ctx.TryGetFP(Rate);
    // The lower limit of `dt` keeps the division below from using zero or a negative time, for
    // instance if `Duration` has shrunk below the elapsed time.
    const FP remaining = duration ? Max(*duration - state.TimeElapsed, dt) : FP();
    // With a rate, the end of the duration also counts as arrival, wherever the value is then.
    bool hasArrived = duration && remaining <= dt;
    FP& value = state.CurrentValue;
    if (!rate) {
        if (!target || !duration) {
            throw base::InvalidOperationError(
                "Chase Var with no rate must have a target value and duration");
        }
        // Spreads the remaining distance over the remaining time: from 4 to 12 with 0.5 left and a
        // `dt` of 0.25, the value moves by 4 to 8. A target that changes on the way is thus still
        // reached in time. The last step assigns the target itself, so no rounding error remains.
        value = hasArrived ? *target : value + (*target - value) / remaining * dt;
        return hasArrived;
    }
    // Without a target, the sign of the rate gives the direction, and just a duration can complete
    // the chase.
    FP step = dt * *rate;
    if (target) {
        const FP difference = *target - value;
        // Prevents overshooting: at 9 with a target of 10 and a step of 2, the step becomes 1. If
        // the distance equals the step, the value lands on the target now, but arrival is reported
        // by the next update, when the distance is 0.
        if (Abs(difference) < Abs(step)) {
            hasArrived = true;
            step = difference;
        } else if (difference < 0) {
            step = -step;
        }
    }
    value += step;
    return hasArrived;
}

void ChaseVarNode::Write(ExecutionContext& ctx, EntityRef stateEntity,
                         const TrovVariable& value) const {
    // Marks this node as the writer, so that `TargetValueChangedPort` ignores the notification. It
    // is a list because a listener may cause another chase node to write during this write. The
    // guard removes the entry even if an exception is thrown. Otherwise, later changes by others
    // would be ignored too.
    auto& writing = ctx.F.Service<ScriptExecution>().Writing;
    writing.push_back(stateEntity);
    const base::ScopeGuard guard([&writing] { writing.pop_back(); });
    const EntityRef target = ctx.GetEntity(TargetEntity);
    Variables(ctx.F).SetVariable(ctx.F, target, OutputVariable, value);
}

void ChaseVarNode::TargetValueChangedPort(ExecutionContext& ctx) const {
    const EntityRef stateEntity = GetStateEntity(ctx);
    const auto& writing = ctx.F.Service<ScriptExecution>().Writing;
    auto* state = ctx.F.TryGet<ActiveChaseVarNodeComponent>(stateEntity);
    // Searches the whole list, because this node's write may lie beneath nested writes of other
    // nodes.
    if (!state || std::ranges::find(writing, stateEntity) != writing.end()) return;
    // With other behaviors, `CurrentValue` stays as it is, and the next update overwrites the
    // foreign value. `KeepResume` goes on from it: if the chase is at 40 and 10 is written, the
    // next step starts at 10.
    if (OnChaseVarModified == ChaseVarModifiedBehavior::KeepResume) {
        const EntityRef target = ctx.GetEntity(TargetEntity);
        state->CurrentValue = Variables(ctx.F).GetFloat(ctx.F, target, OutputVariable);
    } else if (OnChaseVarModified == ChaseVarModifiedBehavior::KeepStop) {
        ShutdownRecursive(ctx, StateShutdownReason::Ended);
    }
}

void ChaseVarNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                 ActiveChaseVarNodeComponent& state) const {
    // Otherwise, the listener would outlive the node and keep reacting to the variable.
    ctx.F.Destroy(state.ChaseVarListenerEntity);
}

void ChaseVarListener::OnVariableChanged(Frame& f, EntityRef, EntityRef listenerEntity,
                                         AssetRef<VariableDef>, const TrovVariable&,
                                         const TrovVariable&) const {
    // The string must match the name of the input port in `ChaseVarNode`.
    EnterNode(f, listenerEntity, "TargetValueChanged");
}

bool SetDataFlowStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    const EntityRef target = ctx.GetEntity(Target);
    if (!ctx.F.Exists(target)) return false;
    // The value is read once, and later changes of the port don't reach the data flow.
    simulation::DataFlow::SetValue(ctx.F, target, DataFlow, ctx.GetFP(Value));
    ctx.F.Set(stateEntity, ActiveSetDataFlowStateNodeComponent{.CachedTarget = target});
    return true;
}

void SetDataFlowStateNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                         ActiveSetDataFlowStateNodeComponent& state) const {
    // Uses the cached entity because `Target` may return another one by now. The flow is deleted,
    // and no earlier value is restored.
    simulation::DataFlow::DeleteFlow(ctx.F, state.CachedTarget, DataFlow);
}

}  // namespace simulation
