/*
 * Stores what running script nodes have to remember from one update to the next. ScriptComponent
 * maps a node's ID to its state entity, and NodeStateComponent on that entity leads back to the
 * script and the owner, so the components here repeat neither the node ID nor the graph. They keep
 * only what is particular to the kind of node: timers, counters, and references to listeners,
 * targets or other entities that it works with. A component without fields carries its information
 * by being present.
 */
#pragma once

#include "simulation/model/Records.h"

/// The state of running script nodes. Each kind of node has a component of its own, which is on the
/// node's state entity.
namespace simulation {

struct ActiveActionSlotOverrideNodeComponent {
    // No fields are needed: the type alone tells which kind of node is running.
    FIELDS(ActiveActionSlotOverrideNodeComponent)
};

struct ActiveApplyAttributeEffectActionComponent {
    EntityRef ListenerEntity;
    EntityRef TargetEntity;
    uint32_t InstanceID{};
    FIELDS(ActiveApplyAttributeEffectActionComponent, ListenerEntity, TargetEntity, InstanceID)
};

struct ActiveApplyStatusEffectStateComponent {
    // The fields match those of ActiveApplyAttributeEffectActionComponent, but a separate type
    // lets a query find one kind of node without the other.
    EntityRef ListenerEntity;
    EntityRef TargetEntity;
    uint32_t InstanceID{};
    FIELDS(ActiveApplyStatusEffectStateComponent, ListenerEntity, TargetEntity, InstanceID)
};

struct ActiveApplyVariableModifierStateNodeComponent {
    FP AdditiveModifier;
    FP MultiplicativeModifier;
    EntityRef Target;
    // The limit that CurrentNumberOfHits is measured against: with a limit of 3 and a count of 2,
    // one hit is left.
    FP MaxNumberOfHits;
    FP CurrentNumberOfHits;
    FIELDS(ActiveApplyVariableModifierStateNodeComponent, AdditiveModifier, MultiplicativeModifier,
           Target, MaxNumberOfHits, CurrentNumberOfHits)
};

struct ActiveAttachBoneToPositionComponent {
    EntityRef Target;
    AssetRef<AttachmentName> Bone;
    FPVector3 AttachPosition;
    FIELDS(ActiveAttachBoneToPositionComponent, Target, Bone, AttachPosition)
};

struct ActiveBooleanSwitchComponent {
    EntityRef ListenerParentEntity;
    // The previous outcome, without which a change of the condition could not be told from a
    // repeat.
    QBoolean LastCondition;
    FIELDS(ActiveBooleanSwitchComponent, ListenerParentEntity, LastCondition)
};

struct ActiveChargeUpAttackStateNodeComponent {
    EntityRef Target;
    FIELDS(ActiveChargeUpAttackStateNodeComponent, Target)
};

struct ActiveChaseVarNodeComponent {
    FP CurrentValue;
    FP TimeElapsed;
    QBoolean Finished;
    EntityRef ChaseVarListenerEntity;
    FIELDS(ActiveChaseVarNodeComponent, CurrentValue, TimeElapsed, Finished, ChaseVarListenerEntity)
};

struct ActiveCombatModStateNodeComponent {
    // The modifier is on a different entity, so the node needs this reference to find it again.
    EntityRef ModifierEntity;
    FIELDS(ActiveCombatModStateNodeComponent, ModifierEntity)
};

struct ActiveDisplayStickyChargeStateNodeComponent {
    EntityRef Source;
    EntityRef Target;
    AssetRef<SimString> Timeline;
    FIELDS(ActiveDisplayStickyChargeStateNodeComponent, Source, Target, Timeline)
};

struct ActiveFighterRenderPriorityComponent {
    EntityRef PriorityTarget;
    FIELDS(ActiveFighterRenderPriorityComponent, PriorityTarget)
};

struct ActiveFindTargetsNodeComponent {
    FP TimeUntilNextUpdate;
    // Keyed by entity, so an entity can be pending only once; a second entry would replace or
    // repeat the first.
    QDictionaryPtr<EntityRef, FP> EntitiesPendingRemoval;
    FIELDS(ActiveFindTargetsNodeComponent, TimeUntilNextUpdate, EntitiesPendingRemoval)
};

struct ActiveForLoopStateNodeComponent {
    int32_t Remaining{};
    // Remaining begins at zero, which is also what a finished loop has left, so the count alone
    // cannot show whether the loop has begun.
    QBoolean Started;
    FIELDS(ActiveForLoopStateNodeComponent, Remaining, Started)
};

struct ActiveFreezeStateNodeComponent {
    FIELDS(ActiveFreezeStateNodeComponent)
};

/// Present while a front-end state node is running.
struct ActiveFrontEndStateNode {
    FIELDS(ActiveFrontEndStateNode)
};

struct ActiveGameMessageStateNodeComponent {
    EntityRef ListenerEntity;
    FIELDS(ActiveGameMessageStateNodeComponent, ListenerEntity)
};

struct ActiveModifyHealthNodeComponent {
    FP TimeRemaining;
    VariableArrayPtr HealthTags;
    QBoolean AllowCrits;
    // Shared by all targets, while the ticks already done are counted for each target in
    // SyncedTimingData. With a total of 5, a target at 2 has 3 left, whatever the others have
    // reached.
    int32_t TotalTicks{};
    simulation::AttackType AttackType{};
    uint32_t AblityInstanceID{};  // the ability instance
    // Each target has its own start time and tick count, so targets that join at different times
    // can progress independently.
    QDictionaryPtr<EntityRef, ModifyHealthTimeData> SyncedTimingData;
    static constexpr bool kAllocates = true;
    FIELDS(ActiveModifyHealthNodeComponent, TimeRemaining, HealthTags, AllowCrits, TotalTicks,
           AttackType, AblityInstanceID, SyncedTimingData)
};

struct ActiveMoveEntityNodeComponent {
    FP TimeElapsed;
    FIELDS(ActiveMoveEntityNodeComponent, TimeElapsed)
};

/// Present while a node pauses status effects. `Globals::PauseStatusEffectsCount` is their number.
struct ActivePauseStatusEffectsStateNodeComponent {
    // Because the global value is a count, pauses can overlap: when one of two such nodes ends,
    // the count is still 1.
    FIELDS(ActivePauseStatusEffectsStateNodeComponent)
};

struct ActivePlayTimelineComponent {
    // The timeline runs on its own entity, where ActiveTimelineComponent holds its elapsed time
    // and duration.
    EntityRef ActiveTimelineEntity;
    FIELDS(ActivePlayTimelineComponent, ActiveTimelineEntity)
};

struct ActiveSetCharacterPortraitComponent {
    CharacterPortraitState PortraitState{};
    EntityRef Target;
    FIELDS(ActiveSetCharacterPortraitComponent, PortraitState, Target)
};

struct ActiveSetDataFlowStateNodeComponent {
    EntityRef CachedTarget;
    FIELDS(ActiveSetDataFlowStateNodeComponent, CachedTarget)
};

struct ActiveShowActionTrackerComponent {
    int32_t NumCurrentPips{};
    QBoolean Failed;
    FIELDS(ActiveShowActionTrackerComponent, NumCurrentPips, Failed)
};

struct ActiveShowUIGaugeComponent {
    AssetRef<UIGaugeEffectData> Data;
    // The state, the pips and the progress are separate values, so code that changes one has to
    // keep the others consistent with it.
    UIGaugeState CurrentState{};
    int32_t NumPips{};
    FP Progress;
    EntityRef Target;
    FIELDS(ActiveShowUIGaugeComponent, Data, CurrentState, NumPips, Progress, Target)
};

struct ActiveShowUIIconComponent {
    AssetRef<UIIconEffectData> Data;
    FP Progress;
    EntityRef Source;
    EntityRef Target;
    FIELDS(ActiveShowUIIconComponent, Data, Progress, Source, Target)
};

struct ActiveStackNodeComponent {
    EntityRef StackEntity;
    EntityRef Target;
    FIELDS(ActiveStackNodeComponent, StackEntity, Target)
};

struct ActiveStatusEffectImmunityStateNodeComponent {
    EntityRef Target;
    TrovVariable DynamicFilter;
    FIELDS(ActiveStatusEffectImmunityStateNodeComponent, Target, DynamicFilter)
};

struct ActiveTickingStateNodeComponent {
    // Counts up from the last tick, in contrast to TimeUntilNextUpdate of
    // ActiveFindTargetsNodeComponent, which counts down.
    FP TimeSinceLastTick;
    FIELDS(ActiveTickingStateNodeComponent, TimeSinceLastTick)
};

struct ActiveWaitNodeComponent {
    int32_t StartWorldTick{};
    FP FramesRemaining;
    FIELDS(ActiveWaitNodeComponent, StartWorldTick, FramesRemaining)
};

struct ActiveWhiteHealthGainStateNodeComponent {
    EntityRef Target;
    FP Multiplier;
    TrovVariable DamageTypeTags;
    FIELDS(ActiveWhiteHealthGainStateNodeComponent, Target, Multiplier, DamageTypeTags)
};

/// Present while a set-intent state node is running.
struct SetIntentStateNodeComponent {
    FIELDS(SetIntentStateNodeComponent)
};

/// Updated by the system that counts hits for waiting nodes.
struct WaitForXHitResultsStateNodeComponent {
    EntityRef Target;
    // Selects the side of a hit that Target stands for: the attacker if true, otherwise the
    // defender.
    QBoolean TargetIsAttacker;
    FP MaxNumberOfHits;
    FP CurrentNumberOfHits;
    FIELDS(WaitForXHitResultsStateNodeComponent, Target, TargetIsAttacker, MaxNumberOfHits,
           CurrentNumberOfHits)
};

}  // namespace simulation
