#pragma once

#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that put effects on entities and ask about them. Durations are in seconds.
namespace simulation {

class ApplyStatusEffectActionNode : public TrovActionNode {
public:
    InputValuePort Target, Potency, Duration, Instigator, CustomTags, Quantity;
    AssetRef<StatusEffectData> StatusEffect;
    OBJECT_FIELDS(ApplyStatusEffectActionNode, TrovActionNode, Target, Potency, Duration,
                  Instigator, CustomTags, Quantity, StatusEffect)
    void Execute(ExecutionContext& ctx) const override;

    struct Magnitude {
        FP Duration;
        FP Potency;
    };
    /// As given, before anything modifies it. Returns null if the target is immune, or has enough
    /// of the effect.
    static EffectInstanceComponent* ApplyStatusEffect(Frame& f, AssetRef<StatusEffectData> effect,
                                                      Magnitude given, EntityRef instigator,
                                                      EntityRef target,
                                                      VariableArrayPtr customTags = {});
    /// Once more what was applied before: the instigator's modifiers are in `outgoing` already.
    static EffectInstanceComponent* ApplyStatusEffectNoOutgoingModifiers(
        Frame& f, AssetRef<StatusEffectData> effect, FP unmodifiedDuration, Magnitude outgoing,
        EntityRef instigator, EntityRef target, VariableArrayPtr customTags = {});
    static Magnitude GetModifiedOutgoingDurationAndPotency(Frame& f,
                                                           const StatusEffectDef& definition,
                                                           EntityRef instigator, Magnitude given);
    static bool IsImmune(const Frame& f, const StatusEffectData& effect, EntityRef target,
                         VariableArrayPtr customTags);
};

/// Enters a node by its port `EffectRemoved` when the effect that it follows has gone.
class EffectStateNodeListener : public EffectRemovedListener {
public:
    OBJECT_FIELDS(EffectStateNodeListener, EffectRemovedListener)
    void OnEffectRemoved(Frame& f, EntityRef listenerEntity,
                         const EffectInstanceComponent& effect) const override;
};

/// Lasts until the effects that it applies end. If it ends itself, it takes the first one back.
template <class State>
class ApplyEffectStateNode : public UpdatingStateNode<State> {
public:
    InputFlowPort EffectRemoved{Calls<&ApplyEffectStateNode::EffectRemovedPort>};
    OutputFlowPort OnFinished;
    InputValuePort Target, Duration;
    // Of the script, in frames.
    AssetRef<VariableDef> TimeElapsedVariable, TimeRemainingVariable;
    FIELDS_DERIVED(ApplyEffectStateNode, TrovStateNode, EffectRemoved, OnFinished, Target, Duration,
                   TimeElapsedVariable, TimeRemainingVariable)

protected:
    /// How often `ApplyOnce` is called.
    virtual int GetQuantity(ExecutionContext&) const { return 1; }
    /// Returns the effect's id, or 0.
    virtual uint32_t ApplyOnce(ExecutionContext& ctx, EntityRef target) const = 0;

    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity, State& state) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity, State& state) const override;

private:
    void EffectRemovedPort(ExecutionContext& ctx) const;
};

class ApplyStatusEffectStateNode
    : public ApplyEffectStateNode<ActiveApplyStatusEffectStateComponent> {
public:
    InputValuePort Potency, Instigator, CustomTags, Quantity;
    AssetRef<StatusEffectData> StatusEffect;
    OBJECT_FIELDS(ApplyStatusEffectStateNode,
                  ApplyEffectStateNode<ActiveApplyStatusEffectStateComponent>, Potency, Instigator,
                  CustomTags, Quantity, StatusEffect)

protected:
    int GetQuantity(ExecutionContext& ctx) const override;
    uint32_t ApplyOnce(ExecutionContext& ctx, EntityRef target) const override;
};

class ApplyAttributeEffectActionNode : public TrovActionNode {
public:
    InputValuePort Target, Modifier, Duration;
    AssetRef<simulation::EffectData> EffectData;
    OBJECT_FIELDS(ApplyAttributeEffectActionNode, TrovActionNode, Target, Modifier, Duration,
                  EffectData)
    void Execute(ExecutionContext& ctx) const override;
};

class ApplyAttributeEffectStateNode
    : public ApplyEffectStateNode<ActiveApplyAttributeEffectActionComponent> {
public:
    InputValuePort Modifier;
    AssetRef<simulation::EffectData> EffectData;
    OBJECT_FIELDS(ApplyAttributeEffectStateNode,
                  ApplyEffectStateNode<ActiveApplyAttributeEffectActionComponent>, Modifier,
                  EffectData)

protected:
    uint32_t ApplyOnce(ExecutionContext& ctx, EntityRef target) const override;
};

enum class StatusEffectManipulationType : int32_t {
    Extend,
    Shorten,
    Refresh,
    Purge,
    SystemRemove,
    Transfer,
    TrueTransfer,
    Copy,
    TrueCopy
};
ENUM_NAMES(StatusEffectManipulationType, Extend, Shorten, Refresh, Purge, SystemRemove, Transfer,
           TrueTransfer, Copy, TrueCopy)

/// Changes status effects that are there, takes them away or gives them to others. A true copy is
/// exact; any other one may be refused, and is changed by whoever gets it.
class ManipulateStatusEffectNode : public TrovActionNode {
public:
    InputValuePort Target, NewTarget, FlatModifier, RemainingMultiplicativeModifier,
        OriginalDurationMultiplicativeModifier, MaxEffectsManipulated;
    StatusEffectFilter Filter;
    StatusEffectManipulationType ManipulationType{};
    ManipulationPriorityType ManipulationPriority{};  // which go first, if the number is limited
    AssetRef<VariableDef> StatusEffectsModifiedOutVar;
    OBJECT_FIELDS(ManipulateStatusEffectNode, TrovActionNode, Target, NewTarget, FlatModifier,
                  RemainingMultiplicativeModifier, OriginalDurationMultiplicativeModifier,
                  MaxEffectsManipulated, Filter, ManipulationType, ManipulationPriority,
                  StatusEffectsModifiedOutVar)
    void Execute(ExecutionContext& ctx) const override;

private:
    void Manipulate(ExecutionContext& ctx, EffectInstanceComponent& instance) const;
    /// What the connected inputs change, in all.
    FP GetChange(ExecutionContext& ctx, const EffectInstanceComponent& instance) const;
    void WriteModified(ExecutionContext& ctx, const std::vector<EntityRef>& instances) const;
};

class PauseStatusEffectsStateNode
    : public TrovStateNodeTyped<ActivePauseStatusEffectsStateNodeComponent> {
public:
    OBJECT_FIELDS(PauseStatusEffectsStateNode, TrovStateNode)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActivePauseStatusEffectsStateNodeComponent& state) const override;
};

/// Keeps status effects away from the target: those that the dynamic filter names, or else those
/// that the filter lets through.
class StatusEffectImmunityStateNode
    : public TrovStateNodeTyped<ActiveStatusEffectImmunityStateNodeComponent> {
public:
    InputValuePort Target;
    InputValuePort DynamicFilter{.OnChange =
                                     Calls<&StatusEffectImmunityStateNode::OnDynamicFilterChanged>};
    StatusEffectFilter Filter;
    OBJECT_FIELDS(StatusEffectImmunityStateNode, TrovStateNode, Target, DynamicFilter, Filter)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveStatusEffectImmunityStateNodeComponent& state) const override;

private:
    void OnDynamicFilterChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    TrovVariable GetDynamicFilter(ExecutionContext& ctx, EntityRef stateEntity) const;
};

/// A value that changes with an entity's status effects.
class StatusEffectValueNode : public TrovValueNode {
public:
    InputValuePort Entity;
    StatusEffectFilter Filter;
    FIELDS_DERIVED(StatusEffectValueNode, TrovValueNode, Entity, Filter)
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

class CountStatusEffectsNode : public StatusEffectValueNode {
public:
    bool CountStacks = false;
    OBJECT_FIELDS(CountStatusEffectsNode, StatusEffectValueNode, CountStacks)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

enum class StatusEffectInfoType : int32_t {
    OriginalDuration,
    OriginalPotency,
    RemainingDuration,
    RemainingPotency
};
ENUM_NAMES(StatusEffectInfoType, OriginalDuration, OriginalPotency, RemainingDuration,
           RemainingPotency)

enum class StatusEffectAggregationMode : int32_t { Sum, Max };
ENUM_NAMES(StatusEffectAggregationMode, Sum, Max)

class GetStatusEffectInfoNode : public StatusEffectValueNode {
public:
    StatusEffectInfoType InfoType{};
    StatusEffectAggregationMode AggregationMode{};
    OBJECT_FIELDS(GetStatusEffectInfoNode, StatusEffectValueNode, InfoType, AggregationMode)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;

private:
    FP GetInfo(const Frame& f, const EffectInstanceComponent& instance) const;
};

enum class StatusEffectDefaultOpType : int32_t { Duration, Potency };
ENUM_NAMES(StatusEffectDefaultOpType, Duration, Potency)

/// What content recommends for a status effect. Its potency may follow a statistic of the entity.
class StatusEffectDefaultsNode : public TrovValueNode {
public:
    InputValuePort Entity;
    AssetRef<StatusEffectDefaults> StatusEffect;
    StatusEffectDefaultOpType OpType{};
    OBJECT_FIELDS(StatusEffectDefaultsNode, TrovValueNode, Entity, StatusEffect, OpType)
    void Initialize(ExecutionContext& ctx) const override;
    TrovVariable GetOutput(ExecutionContext& ctx) const override;

private:
    const StatusEffectDefaults& GetDefaults(const Frame& f) const;
};

}  // namespace simulation
