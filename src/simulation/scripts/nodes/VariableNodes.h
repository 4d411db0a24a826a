#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"
#include "simulation/variables/VariablesService.h"

/// Nodes that write variables and data flows.
namespace simulation {

class SetVariableNode : public TrovActionNode {
public:
    InputValuePort Entity, Value;
    AssetRef<VariableDef> VariableName;
    OBJECT_FIELDS(SetVariableNode, TrovActionNode, Entity, Value, VariableName)
    void Execute(ExecutionContext& ctx) const override;
};

class SetVariableBaseNode : public TrovActionNode {
public:
    InputValuePort Entity, Value;
    AssetRef<VariableDef> Variable;
    OBJECT_FIELDS(SetVariableBaseNode, TrovActionNode, Entity, Value, Variable)
    void Execute(ExecutionContext& ctx) const override;
};

/// Adds an amount to the current value.
class ModifyResourceNode : public TrovActionNode {
public:
    InputValuePort Entity, Amount;
    AssetRef<VariableDef> Variable;
    OBJECT_FIELDS(ModifyResourceNode, TrovActionNode, Entity, Amount, Variable)
    void Execute(ExecutionContext& ctx) const override;
};

/// Hides the variable's own value while it is active.
class StackNode : public TrovStateNodeTyped<ActiveStackNodeComponent> {
public:
    InputValuePort Target{.OnChange = Calls<&StackNode::OnTargetChanged>};
    InputValuePort Value{.OnChange = Calls<&StackNode::OnValueChanged>};
    AssetRef<VariableDef> Variable;
    int32_t Priority = 0;
    OBJECT_FIELDS(StackNode, TrovStateNode, Target, Value, Variable, Priority)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveStackNodeComponent& state) const override;

private:
    void OnTargetChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void OnValueChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    /// Does nothing if the target doesn't exist.
    void AddStack(ExecutionContext& ctx, EntityRef stateEntity, EntityRef target) const;
};

/// Modifies the variable while it is active. Another system counts the hits, and ends the node when
/// the maximum is reached.
class ApplyVariableModifierStateNode
    : public TrovStateNodeTyped<ActiveApplyVariableModifierStateNodeComponent> {
public:
    using State = ActiveApplyVariableModifierStateNodeComponent;

    InputValuePort Target{.OnChange = Calls<&ApplyVariableModifierStateNode::OnTargetChanged>};
    InputValuePort AdditiveModifier{
        .OnChange = Calls<&ApplyVariableModifierStateNode::OnAdditiveAmountChanged>};
    InputValuePort MultiplicativeModifier{
        .OnChange = Calls<&ApplyVariableModifierStateNode::OnMultiplicativeAmountChanged>};
    InputValuePort MaxHitCount;  // 0 for unlimited
    AssetRef<VariableDef> Variable;
    OBJECT_FIELDS(ApplyVariableModifierStateNode, TrovStateNode, Target, AdditiveModifier,
                  MultiplicativeModifier, MaxHitCount, Variable)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity, State& state) const override;

private:
    void OnTargetChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void OnAdditiveAmountChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void OnMultiplicativeAmountChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    /// Modifies the target's variable if the target still exists.
    void Modify(Frame& f, const State& state, FP additive, FP multiplicative) const;
};

/// Moves a variable toward a target value, at a certain rate or within a certain duration.
class ChaseVarNode : public UpdatingStateNode<ActiveChaseVarNodeComponent> {
public:
    InputFlowPort TargetValueChanged{Calls<&ChaseVarNode::TargetValueChangedPort>};
    OutputFlowPort OnFinished;
    InputValuePort InitialValue, TargetValue, Rate, Duration, TargetEntity;
    AssetRef<VariableDef> OutputVariable;
    ChaseVarModifiedBehavior OnChaseVarModified{};  // if something else writes the variable
    bool ResetOnReEntry = false;
    bool RemainActiveAfterComplete = false;
    bool IgnoreTimeModifier = false;
    bool AffectedByPauses = false;
    OBJECT_FIELDS(ChaseVarNode, TrovStateNode, TargetValueChanged, OnFinished, InitialValue,
                  TargetValue, Rate, Duration, TargetEntity, OutputVariable, OnChaseVarModified,
                  ResetOnReEntry, RemainActiveAfterComplete, IgnoreTimeModifier, AffectedByPauses)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void OnReEntry(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveChaseVarNodeComponent& state) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveChaseVarNodeComponent& state) const override;

private:
    /// Advances the value. Returns true when it has reached the target or the duration is over.
    bool Advance(ExecutionContext& ctx, ActiveChaseVarNodeComponent& state, FP dt) const;
    void Write(ExecutionContext& ctx, EntityRef stateEntity, const TrovVariable& value) const;
    void TargetValueChangedPort(ExecutionContext& ctx) const;
};

/// Notifies a `ChaseVarNode` that its variable was written.
class ChaseVarListener : public VariableListener {
public:
    OBJECT_FIELDS(ChaseVarListener, VariableListener)
    void OnVariableChanged(Frame& f, EntityRef scope, EntityRef listenerEntity,
                           AssetRef<VariableDef> variable, const TrovVariable& oldValue,
                           const TrovVariable& newValue) const override;
};

/// Sets a data flow while it is active. If two nodes set the same data flow of an entity, it is
/// removed when the first of them ends.
class SetDataFlowStateNode : public TrovStateNodeTyped<ActiveSetDataFlowStateNodeComponent> {
public:
    InputValuePort Target, Value;
    AssetRef<simulation::DataFlow> DataFlow;
    OBJECT_FIELDS(SetDataFlowStateNode, TrovStateNode, Target, Value, DataFlow)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveSetDataFlowStateNodeComponent& state) const override;
};

}  // namespace simulation
