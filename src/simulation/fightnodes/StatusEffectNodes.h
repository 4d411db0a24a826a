#pragma once

#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that apply effects to entities and query them. Durations are in seconds.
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
    /// Applies a status effect. `given` are its duration and potency before any modifiers. Returns
    /// null if the target is immune or can't have another instance of the effect.
    static EffectInstanceComponent* ApplyStatusEffect(Frame& f, AssetRef<StatusEffectData> effect,
                                                      Magnitude given, EntityRef instigator,
                                                      EntityRef target,
                                                      VariableArrayPtr customTags = {});
    /// Applies a status effect without the instigator's modifiers, which `outgoing` must already
    /// include. Used to pass on an effect that was applied before.
    static EffectInstanceComponent* ApplyStatusEffectNoOutgoingModifiers(
        Frame& f, AssetRef<StatusEffectData> effect, FP unmodifiedDuration, Magnitude outgoing,
        EntityRef instigator, EntityRef target, VariableArrayPtr customTags = {});
    static Magnitude GetModifiedOutgoingDurationAndPotency(Frame& f,
                                                           const StatusEffectDef& definition,
                                                           EntityRef instigator, Magnitude given);
    static bool IsImmune(const Frame& f, const StatusEffectData& effect, EntityRef target,
                         VariableArrayPtr customTags);
};

/// Enters a node through its port `EffectRemoved` when an effect that the node has applied ends.
class EffectStateNodeListener : public EffectRemovedListener {
public:
    OBJECT_FIELDS(EffectStateNodeListener, EffectRemovedListener)
    void OnEffectRemoved(Frame& f, EntityRef listenerEntity,
                         const EffectInstanceComponent& effect) const override;
};

/// Applies effects, and lasts until one of them ends. If the node ends earlier, it removes the
/// first effect that it applied.
template <class State>
class ApplyEffectStateNode : public UpdatingStateNode<State> {
public:
    InputFlowPort EffectRemoved{Calls<&ApplyEffectStateNode::EffectRemovedPort>};
    OutputFlowPort OnFinished;
    InputValuePort Target, Duration;
    // Variables of the script that receive these times, in frames.
    AssetRef<VariableDef> TimeElapsedVariable, TimeRemainingVariable;
    FIELDS_DERIVED(ApplyEffectStateNode, TrovStateNode, EffectRemoved, OnFinished, Target, Duration,
                   TimeElapsedVariable, TimeRemainingVariable)

protected:
    /// Returns how many times `ApplyOnce` is called.
    virtual int GetQuantity(ExecutionContext&) const { return 1; }
    /// Returns the ID of the effect instance, or 0 if nothing was applied.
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

/// Changes existing status effects, removes them, or gives them to another target. A true copy or
/// transfer is exact. Otherwise, the new target may be immune, and its own modifiers apply.
class ManipulateStatusEffectNode : public TrovActionNode {
public:
    InputValuePort Target, NewTarget, FlatModifier, RemainingMultiplicativeModifier,
        OriginalDurationMultiplicativeModifier, MaxEffectsManipulated;
    StatusEffectFilter Filter;
    StatusEffectManipulationType ManipulationType{};
    // Which effects to choose if their number is limited.
    ManipulationPriorityType ManipulationPriority{};
    AssetRef<VariableDef> StatusEffectsModifiedOutVar;
    OBJECT_FIELDS(ManipulateStatusEffectNode, TrovActionNode, Target, NewTarget, FlatModifier,
                  RemainingMultiplicativeModifier, OriginalDurationMultiplicativeModifier,
                  MaxEffectsManipulated, Filter, ManipulationType, ManipulationPriority,
                  StatusEffectsModifiedOutVar)
    void Execute(ExecutionContext& ctx) const override;

private:
    void Manipulate(ExecutionContext& ctx, EffectInstanceComponent& instance) const;
    /// Returns the total change of the duration that the connected inputs cause, in frames.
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

/// Makes the target immune to status effects: to those listed in the dynamic filter, or if there is
/// none, to those that pass `Filter`.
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

/// Base class of values that depend on an entity's status effects.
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

/// Returns the recommended duration or potency of a status effect. The potency may scale with one
/// of the entity's stats.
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
