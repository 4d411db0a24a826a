#pragma once

#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/scripts/runtime/TrovNode.h"
#include "simulation/variables/Tags.h"
#include "simulation/variables/VariableConstants.h"

/// Nodes that read the data of entities.
namespace simulation {

class GetEntityNode : public TrovValueNode {
public:
    GetEntityOption Option{};
    OBJECT_FIELDS(GetEntityNode, TrovValueNode, Option)
    TrovVariable GetOutput(ExecutionContext& ctx) const override { return ctx.GetEntity(Option); }
    /// Listens for tag-ins, because they exchange the main and the benched fighter.
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

/// The offset's Y points up, its Z in the direction that the entity faces, and its X towards the
/// camera.
class GetEntityPositionNode : public TrovValueNode {
public:
    InputValuePort Entity, LocalPositionOffset;
    OBJECT_FIELDS(GetEntityPositionNode, TrovValueNode, Entity, LocalPositionOffset)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Returns the position at which the source touches the target when it approaches from its current
/// side.
class GetColliderContactPositionNode : public TrovValueNode {
public:
    InputValuePort TargetEntity, SourceEntity, Offset;
    OBJECT_FIELDS(GetColliderContactPositionNode, TrovValueNode, TargetEntity, SourceEntity, Offset)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

class GetVariableNode : public TrovValueNode {
public:
    InputValuePort Entity;
    AssetRef<VariableDef> VariableName;
    OBJECT_FIELDS(GetVariableNode, TrovValueNode, Entity, VariableName)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

/// Returns a variable's value without its modifiers.
class GetVariableBaseNode : public TrovValueNode {
public:
    InputValuePort Entity;
    AssetRef<VariableDef> Variable;
    OBJECT_FIELDS(GetVariableBaseNode, TrovValueNode, Entity, Variable)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

class GetDamageTypeVariableNode : public TrovValueNode {
public:
    InputValuePort Entity, Tags;
    AssetRef<DamageTypeVariable> Variable;
    OBJECT_FIELDS(GetDamageTypeVariableNode, TrovValueNode, Entity, Tags, Variable)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

/// Returns whether the entity has at least one of the tags. Only exact matches count.
class CharacterHasTagsNode : public TrovValueNode {
public:
    InputValuePort Entity, Tags;
    OBJECT_FIELDS(CharacterHasTagsNode, TrovValueNode, Entity, Tags)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

/// Returns an entity's remaining health as a fraction from 0 to 1.
class GetCurrentHealthPercentageNode : public TrovValueNode {
public:
    InputValuePort Entity;
    OBJECT_FIELDS(GetCurrentHealthPercentageNode, TrovValueNode, Entity)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

/// Base class of nodes that return one particular variable, which is maintained by code.
class GetFixedVariableNode : public TrovValueNode {
public:
    InputValuePort Entity;
    FIELDS_DERIVED(GetFixedVariableNode, TrovValueNode, Entity)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;

protected:
    explicit GetFixedVariableNode(AssetRef<VariableDef> variable) : _variable(variable) {}

private:
    AssetRef<VariableDef> _variable;
};
class GetMaximumHealthNode : public GetFixedVariableNode {
public:
    GetMaximumHealthNode() : GetFixedVariableNode(VariableConstants::max_hp) {}
    OBJECT_FIELDS(GetMaximumHealthNode, GetFixedVariableNode)
};
class IsDashAttackingNode : public GetFixedVariableNode {
public:
    IsDashAttackingNode() : GetFixedVariableNode(VariableConstants::CODE_IsDashAttacking) {}
    OBJECT_FIELDS(IsDashAttackingNode, GetFixedVariableNode)
};

// These refer to the attack of fighter `A` that has type `B` and index `C`.

/// Returns the tags of the attack's first hit.
class GetHitTagsFromAttackNode : public TrovValueNode_3Children {
public:
    OBJECT_FIELDS(GetHitTagsFromAttackNode, TrovValueNode_3Children)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};
class GetLastHitFrameFromAttackNode : public TrovValueNode_3Children {
public:
    OBJECT_FIELDS(GetLastHitFrameFromAttackNode, TrovValueNode_3Children)
    TrovVariable GetOutput(ExecutionContext& ctx) const override {
        return CombatInfo::GetLastHitFrameFromAttack(
            ctx.F, ctx.GetEntity(A), ctx.GetEnum32<AttackType>(B), ctx.GetEnum32(C));
    }
};
class GetLastHitHitStunTimeFromAttackNode : public TrovValueNode_3Children {
public:
    OBJECT_FIELDS(GetLastHitHitStunTimeFromAttackNode, TrovValueNode_3Children)
    TrovVariable GetOutput(ExecutionContext& ctx) const override {
        return CombatInfo::GetLastHitHitStunTimeFromAttack(
            ctx.F, ctx.GetEntity(A), ctx.GetEnum32<AttackType>(B), ctx.GetEnum32(C));
    }
};

struct SerializedEntityFilter {
    simulation::TeamFilter TeamFilter{};
    SerializedTagArray AcceptTags, RejectTags, RequireTags;
    FIELDS(SerializedEntityFilter, TeamFilter, AcceptTags, RejectTags, RequireTags)
};

/// Returns whether the script's `Filter_Candidate` belongs to the right team. The tags are stored
/// on the script, but not tested.
class EntityPassesFilterNode : public TrovValueNode {
public:
    SerializedEntityFilter EntityFilter;
    OBJECT_FIELDS(EntityPassesFilterNode, TrovValueNode, EntityFilter)
    void Initialize(ExecutionContext& ctx) const override;
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

}  // namespace simulation
