#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that have fighters do something, or take it out of their players' hands.
namespace simulation {

class AttackActionNode : public TrovActionNode {
public:
    InputValuePort Target, AttackType, AttackIndex;
    OBJECT_FIELDS(AttackActionNode, TrovActionNode, Target, AttackType, AttackIndex)
    void Execute(ExecutionContext& ctx) const override;
};

/// Plays an animation that no other action has.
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

/// What a script wants a fighter to do, as if its player did.
template <class Parent>
class IntentNodeOf : public Parent {
public:
    InputValuePort Target, Intent, SpecialIndex;
    int32_t Priority = 0;  // the lower number wins
    FIELDS_DERIVED(IntentNodeOf, Parent, Target, Intent, SpecialIndex, Priority)

protected:
    EntityRef GetTarget(ExecutionContext& ctx) const;
    /// Says so in the log if the target has no team.
    void PressBlock(ExecutionContext& ctx) const;
    void Claim(ExecutionContext& ctx) const;
};

class SetIntentActionNode : public IntentNodeOf<TrovActionNode> {
public:
    OBJECT_FIELDS(SetIntentActionNode, IntentNodeOf<TrovActionNode>)
    void Execute(ExecutionContext& ctx) const override;
};

/// Wants it in every tick.
class SetIntentStateNode : public IntentNodeOf<UpdatingStateNode<SetIntentStateNodeComponent>> {
public:
    OBJECT_FIELDS(SetIntentStateNode, IntentNodeOf<UpdatingStateNode<SetIntentStateNodeComponent>>)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      SetIntentStateNodeComponent& state) const override;
};

/// Blocks intents, until another one of these says otherwise.
class DisableFighterInputNode : public TrovActionNode {
public:
    InputValuePort Target;
    DisableFighterInputType Type{};
    std::vector<IntentType> Filters;
    OBJECT_FIELDS(DisableFighterInputNode, TrovActionNode, Target, Type, Filters)
    void Execute(ExecutionContext& ctx) const override;
};

/// One of the fighter's actions is another one while this is active.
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

/// Has a fighter charge an attack, and ends when the fighter doesn't any more.
class ChargeUpAttackStateNode : public UpdatingStateNode<ActiveChargeUpAttackStateNodeComponent> {
public:
    InputValuePort Target, StayInIdle;
    OBJECT_FIELDS(ChargeUpAttackStateNode, TrovStateNode, Target, StayInIdle)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveChargeUpAttackStateNodeComponent& state) const override;
};

/// Whoever it names is left alone; the others stand still.
class FreezeSettings {
public:
    InputValuePort Target;  // not connected: the script's owner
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

/// When it ends, nobody is frozen any more, whoever did it.
class ApplyFreezeStateNode : public TrovStateNodeTyped<ActiveFreezeStateNodeComponent>,
                             public FreezeSettings {
public:
    OBJECT_FIELDS(ApplyFreezeStateNode, TrovStateNode, Target, Type)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveFreezeStateNodeComponent& state) const override;
};

/// Gives a fighter something to react to.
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
