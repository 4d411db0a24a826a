#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"
#include "simulation/variables/Tags.h"

/// Nodes that damage and heal fighters, or modify the damage and healing that they deal and
/// receive.
namespace simulation {

/// Changes the health of an entity, or of all fighters in an array, either at once or in steps over
/// the duration. Nodes with the same period that change the same fighter do so in the same ticks.
class ModifyHealthNode : public UpdatingStateNode<ActiveModifyHealthNodeComponent> {
public:
    using State = ActiveModifyHealthNodeComponent;

    OutputFlowPort OnFinished;
    InputValuePort Target, Instigator, Duration, TotalAmount;
    bool IsLooping = false;
    FP UpdatePeriod;  // in seconds
    bool FinishStateAfterModification = false;
    HealthModificationType ModificationType{};
    HealthCalculationType CalculationType{};
    AssetRef<DamageTypeVariable> Stat;
    SerializedTagArray HealthTags;
    bool IsAttack = false;  // counts as part of the owner's current attack
    bool IgnoreAbilityDamage = false;
    bool IgnorePauses = false;  // keeps running while status effects are paused
    OBJECT_FIELDS(ModifyHealthNode, TrovStateNode, OnFinished, Target, Instigator, Duration,
                  TotalAmount, IsLooping, UpdatePeriod, FinishStateAfterModification,
                  ModificationType, CalculationType, Stat, HealthTags, IsAttack,
                  IgnoreAbilityDamage, IgnorePauses)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity, State& state) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity, State& state) const override;

private:
    bool IsOverTime(FP duration) const { return UpdatePeriod > 0 && UpdatePeriod <= duration; }
    void Tick(ExecutionContext& ctx, EntityRef stateEntity, EntityRef target, FP duration) const;
    void Apply(ExecutionContext& ctx, const State& state, EntityRef target, FP amount,
               bool isOverTime) const;
};

/// Turns part of the damage that the target takes into white health, which can be healed.
class WhiteHealthGainStateNode
    : public TrovStateNodeTyped<ActiveWhiteHealthGainStateNodeComponent> {
public:
    InputValuePort Target{.OnChange = Calls<&WhiteHealthGainStateNode::OnTargetChanged>};
    InputValuePort Multiplier{.OnChange = Calls<&WhiteHealthGainStateNode::OnMultiplierChanged>};
    InputValuePort DamageType;
    OBJECT_FIELDS(WhiteHealthGainStateNode, TrovStateNode, Target, Multiplier, DamageType)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveWhiteHealthGainStateNodeComponent& state) const override;

private:
    void OnTargetChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void OnMultiplierChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
};

/// Modifies the damage or healing that the target deals or receives, until its uses are exhausted.
class CombatModStateNode : public TrovStateNodeTyped<ActiveCombatModStateNodeComponent> {
public:
    InputValuePort Target{.OnChange = Calls<&CombatModStateNode::OnTargetChanged>};
    InputValuePort AdditiveAmount{.OnChange = Calls<&CombatModStateNode::OnAdditiveAmountChanged>};
    InputValuePort MultiplicativeAmount{
        .OnChange = Calls<&CombatModStateNode::OnMultiplicativeAmountChanged>};
    InputValuePort FlatAmount{.OnChange = Calls<&CombatModStateNode::OnFlatAmountChanged>};
    InputValuePort MaxUsages;
    AssetRef<VariableDef> ContributionVar;
    CombatModType ModifierType{};
    AssetRef<simulation::TagFilter> TagFilter;
    OBJECT_FIELDS(CombatModStateNode, TrovStateNode, Target, AdditiveAmount, MultiplicativeAmount,
                  FlatAmount, MaxUsages, ContributionVar, ModifierType, TagFilter)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleCleanup(ExecutionContext& ctx, EntityRef stateEntity,
                       ActiveCombatModStateNodeComponent& state) const override;

private:
    void AddModifier(ExecutionContext& ctx, EntityRef stateEntity, int32_t remainingUses) const;
    void OnTargetChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void OnAdditiveAmountChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void OnMultiplicativeAmountChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
    void OnFlatAmountChanged(ExecutionContext& ctx, EntityRef stateEntity) const;
};

}  // namespace simulation
