#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that make fighters act, or restrict their players' input.
namespace simulation {

class AttackActionNode : public TrovActionNode {
public:
    InputValuePort Target, AttackType, AttackIndex;
    OBJECT_FIELDS(AttackActionNode, TrovActionNode, Target, AttackType, AttackIndex)
    void Execute(ExecutionContext& ctx) const override;
};

/// Plays an animation that belongs to no other action.
class CustomFighterActionNode : public TrovActionNode {
public:
    InputValuePort Target, Anim;
    bool EnableRootMotion = false;
    OBJECT_FIELDS(CustomFighterActionNode, TrovActionNode, Target, Anim, EnableRootMotion)
    void Execute(ExecutionContext& ctx) const override;
};

class SwitchStateActionNode : public TrovActionNode {
public:
    InputValuePort Target;
    FightingEntityState State{};
    OBJECT_FIELDS(SwitchStateActionNode, TrovActionNode, Target, State)
    void Execute(ExecutionContext& ctx) const override;
};

class SwitchSidesActionNode : public TrovActionNode {
public:
    InputValuePort Target, SwitchSides;
    OBJECT_FIELDS(SwitchSidesActionNode, TrovActionNode, Target, SwitchSides)
    void Execute(ExecutionContext& ctx) const override;
};

class TeleportEntityActionNode : public TrovActionNode {
public:
    InputValuePort Target, Position;
    OBJECT_FIELDS(TeleportEntityActionNode, TrovActionNode, Target, Position)
    void Execute(ExecutionContext& ctx) const override;
};

class ResetComboSequenceActionNode : public TrovActionNode {
public:
    InputValuePort Target;
    OBJECT_FIELDS(ResetComboSequenceActionNode, TrovActionNode, Target)
    void Execute(ExecutionContext& ctx) const override;
};

/// Sets an intent of the fighter, as if its player had pressed a button.
template <class Parent>
class IntentNodeOf : public Parent {
public:
    InputValuePort Target, Intent, SpecialIndex;
    int32_t Priority = 0;  // lower numbers take precedence
    FIELDS_DERIVED(IntentNodeOf, Parent, Target, Intent, SpecialIndex, Priority)

protected:
    EntityRef GetTarget(ExecutionContext& ctx) const;
    /// If the intent is to block, records when the button was pressed. Logs an error if the target
    /// has no team.
    void PressBlock(ExecutionContext& ctx) const;
    void Claim(ExecutionContext& ctx) const;
};

class SetIntentActionNode : public IntentNodeOf<TrovActionNode> {
public:
    OBJECT_FIELDS(SetIntentActionNode, IntentNodeOf<TrovActionNode>)
    void Execute(ExecutionContext& ctx) const override;
};

/// Sets the intent in every tick while the node is active.
class SetIntentStateNode : public IntentNodeOf<UpdatingStateNode<SetIntentStateNodeComponent>> {
public:
    OBJECT_FIELDS(SetIntentStateNode, IntentNodeOf<UpdatingStateNode<SetIntentStateNodeComponent>>)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      SetIntentStateNodeComponent& state) const override;
};

/// Blocks some of the target's intents until another node of this type changes them.
class DisableFighterInputNode : public TrovActionNode {
public:
    InputValuePort Target;
    DisableFighterInputType Type{};
    std::vector<IntentType> Filters;
    OBJECT_FIELDS(DisableFighterInputNode, TrovActionNode, Target, Type, Filters)
    void Execute(ExecutionContext& ctx) const override;
};

/// Replaces one of the fighter's actions with another one while the node is active.
class ActionSlotOverrideNode : public TrovStateNodeTyped<ActiveActionSlotOverrideNodeComponent> {
public:
    InputValuePort Target, Action, ActionIndex, OverrideAction, OverrideIndex;
    OBJECT_FIELDS(ActionSlotOverrideNode, TrovStateNode, Target, Action, ActionIndex,
                  OverrideAction, OverrideIndex)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveActionSlotOverrideNodeComponent& state) const override;
};

/// Makes a fighter charge an attack. The node ends when the fighter stops charging.
class ChargeUpAttackStateNode : public UpdatingStateNode<ActiveChargeUpAttackStateNodeComponent> {
public:
    InputValuePort Target, StayInIdle;
    OBJECT_FIELDS(ChargeUpAttackStateNode, TrovStateNode, Target, StayInIdle)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveChargeUpAttackStateNodeComponent& state) const override;
};

/// Freezes everybody except for those whom the settings exclude.
class FreezeSettings {
public:
    InputValuePort Target;  // defaults to the script's owner
    ApplyFreezeActionType Type{};

protected:
    void Freeze(ExecutionContext& ctx, FP duration) const;
};

class ApplyFreezeActionNode : public TrovActionNode, public FreezeSettings {
public:
    InputValuePort DurationFrames;
    OBJECT_FIELDS(ApplyFreezeActionNode, TrovActionNode, Target, Type, DurationFrames)
    void Execute(ExecutionContext& ctx) const override;
};

/// When this node ends, all freezes end, no matter what caused them.
class ApplyFreezeStateNode : public TrovStateNodeTyped<ActiveFreezeStateNodeComponent>,
                             public FreezeSettings {
public:
    OBJECT_FIELDS(ApplyFreezeStateNode, TrovStateNode, Target, Type)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveFreezeStateNodeComponent& state) const override;
};

/// Adds a reaction to a fighter, to which the computer opponent may respond.
class TriggerReactionActionNode : public TrovActionNode {
public:
    InputValuePort Target, Duration;
    AssetRef<simulation::Reaction> Reaction;
    OBJECT_FIELDS(TriggerReactionActionNode, TrovActionNode, Target, Duration, Reaction)
    void Execute(ExecutionContext& ctx) const override;
};

class SetSpecialDamageNode : public TrovActionNode {
public:
    InputValuePort Target, Special, DamagePercent;
    OBJECT_FIELDS(SetSpecialDamageNode, TrovActionNode, Target, Special, DamagePercent)
    void Execute(ExecutionContext& ctx) const override;
};

class UpdateTelemetryNode : public TrovActionNode {
public:
    InputValuePort Target, Amount;
    AssetRef<TelemetryStatDef> Stat;
    TelemetryAggregationMode AggregationMode{};
    bool Propagate = false;
    OBJECT_FIELDS(UpdateTelemetryNode, TrovActionNode, Target, Amount, Stat, AggregationMode,
                  Propagate)
    void Execute(ExecutionContext& ctx) const override;
};

}  // namespace simulation
