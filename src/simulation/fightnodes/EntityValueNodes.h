#pragma once

#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/scripts/runtime/TrovNode.h"
#include "simulation/variables/Tags.h"
#include "simulation/variables/VariableConstants.h"

/// Nodes that read entities.
namespace simulation {

class GetEntityNode : public TrovValueNode {
public:
    GetEntityOption Option{};
    OBJECT_FIELDS(GetEntityNode, TrovValueNode, Option)
    TrovVariable GetOutput(ExecutionContext& ctx) const override { return ctx.GetEntity(Option); }
    /// Fighters change places.
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

/// The offset's Y is height and its Z forward, as the entity looks; X is towards the camera.
class GetEntityPositionNode : public TrovValueNode {
public:
    InputValuePort Entity, LocalPositionOffset;
    OBJECT_FIELDS(GetEntityPositionNode, TrovValueNode, Entity, LocalPositionOffset)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

/// Where the source touches the target if it comes from its side.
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

/// Gives a variable's value without its modifiers.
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

/// Any of the tags, exactly.
class CharacterHasTagsNode : public TrovValueNode {
public:
    InputValuePort Entity, Tags;
    OBJECT_FIELDS(CharacterHasTagsNode, TrovValueNode, Entity, Tags)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

/// Gives the share of its health that an entity has left, from 0 to 1.
class GetCurrentHealthPercentageNode : public TrovValueNode {
public:
    InputValuePort Entity;
    OBJECT_FIELDS(GetCurrentHealthPercentageNode, TrovValueNode, Entity)
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
    void GenerateListeners(ExecutionContext& ctx,
                           const ListenerGenerationData& data) const override;
};

/// Reads one variable that code maintains.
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

// Of the fighter `A`'s attack of the type `B` with the index `C`.

/// Gives the tags of an attack's first hit.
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

/// Whether the script's `Filter_Candidate` is of the right team. Nobody asks for the tags, but the
/// script carries them.
class EntityPassesFilterNode : public TrovValueNode {
public:
    SerializedEntityFilter EntityFilter;
    OBJECT_FIELDS(EntityPassesFilterNode, TrovValueNode, EntityFilter)
    void Initialize(ExecutionContext& ctx) const override;
    TrovVariable GetOutput(ExecutionContext& ctx) const override;
};

}  // namespace simulation
