/*
 * Turns the input ports of script nodes into entities and reads their positions, variables, tags
 * or attack data from the frame. GetOutput computes its value anew on each call and stores nothing
 * in the node. Where a node also has GenerateListeners, that method registers it for data behind
 * its value, so the two must be changed together. The entity filter also has a setup step, which
 * writes a component that its output does not use.
 */
#include "simulation/fightnodes/EntityValueNodes.h"

#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/movement/CollisionSystem.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/scripts/runtime/Listeners.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

void GetEntityNode::GenerateListeners(ExecutionContext& ctx,
                                      const ListenerGenerationData& data) const {
    // A tag-in changes which fighter these options yield, so the listener goes on the team and not
    // on the fighter who is found right now. Options without a case register nothing.
    switch (Option) {
        case GetEntityOption::MainFighter:
        case GetEntityOption::BenchFighter:
            return data.GenerateTagOutListener(ctx, *this, ctx.GetEntity(GetEntityOption::Team));
        case GetEntityOption::EnemyMain:
        case GetEntityOption::EnemyBench:
            return data.GenerateTagOutListener(ctx, *this,
                                               ctx.GetEntity(GetEntityOption::EnemyTeam));
        default:
            return;
    }
}

TrovVariable GetEntityPositionNode::GetOutput(ExecutionContext& ctx) const {
    const auto& transform = ctx.F.Get<Transform3D>(ctx.GetEntity(Entity));
    const auto offset = ctx.TryGetVector(LocalPositionOffset);
    if (!offset) return transform.Position;
    // Only Y and Z turn with the entity. X is added along the world's Z axis, so it points the
    // same way whichever side the entity faces. An offset of (1, 2, 3) becomes the rotated (0, 2,
    // 3) plus an unrotated (0, 0, 1).
    return transform.Position + transform.Rotation * FPVector3{0, offset->Y, offset->Z} +
           FPVector3{0, 0, offset->X};
}

TrovVariable GetColliderContactPositionNode::GetOutput(ExecutionContext& ctx) const {
    const Frame& f = ctx.F;
    const EntityRef target = ctx.GetEntity(TargetEntity);
    const EntityRef source = ctx.GetEntity(SourceEntity);
    // An entity without a collider counts as a point with radius 0.
    const auto radiusOf = [&f](EntityRef entity) {
        const auto* collider = f.TryGet<ColliderComponent>(entity);
        return collider ? collider->Radius : FP();
    };
    const FP radius = radiusOf(target) + radiusOf(source);
    const FPVector3 at = f.Get<Transform3D>(target).Position;
    // Equal X counts as the positive side, so the factor is never 0. With radii of 0.5 each and a
    // target at X 2, a source at X 5 gives a contact at X 3, and a source at X 0 gives X 1.
    const FP side = f.Get<Transform3D>(source).Position.X >= at.X ? 1 : -1;
    FPVector3 position = at + FPVector3{side * radius, 0, 0};
    if (const auto offset = ctx.TryGetVector(Offset)) {
        // Z is multiplied by the side, so a positive value leads away from the target on either
        // side.
        position += FPVector3{side * offset->Z, offset->Y, offset->X};
    }
    return CollisionSystem::ClampToPoint(position, at, radius,
                                         GameplayTuning::Get(f).MaxDistanceBetweenPlayers, true);
}

TrovVariable GetVariableNode::GetOutput(ExecutionContext& ctx) const {
    return Variables(ctx.F).GetVariable(ctx.F, ctx.GetEntity(Entity), VariableName);
}

void GetVariableNode::GenerateListeners(ExecutionContext& ctx,
                                        const ListenerGenerationData& data) const {
    data.GenerateListener(ctx, *this, ctx.GetEntity(Entity), VariableName);
}

TrovVariable GetVariableBaseNode::GetOutput(ExecutionContext& ctx) const {
    return Variables(ctx.F).GetVariableBase(ctx.F, ctx.GetEntity(Entity), Variable);
}

void GetVariableBaseNode::GenerateListeners(ExecutionContext& ctx,
                                            const ListenerGenerationData& data) const {
    data.GenerateListener(ctx, *this, ctx.GetEntity(Entity), Variable);
}

TrovVariable GetDamageTypeVariableNode::GetOutput(ExecutionContext& ctx) const {
    return DamageTypeVariable::AccumulateStatForDamageTags(ctx.F, ctx.GetEntity(Entity), Variable,
                                                           ctx.GetArray(Tags));
}

void GetDamageTypeVariableNode::GenerateListeners(ExecutionContext& ctx,
                                                  const ListenerGenerationData& data) const {
    // Listeners need a plain variable, so the asset must be found first to learn its BaseVariable.
    // If it is not found, no listener is registered.
    if (const DamageTypeVariable* variable = ctx.F.FindAsset(Variable)) {
        data.GenerateListener(ctx, *this, ctx.GetEntity(Entity), variable->BaseVariable);
    }
}

TrovVariable CharacterHasTagsNode::GetOutput(ExecutionContext& ctx) const {
    const auto own =
        Variables(ctx.F).TryGetVariable(ctx.F, ctx.GetEntity(Entity), VariableConstants::tags);
    if (!own) return false;
    const auto ownTags = VariableArray::Resolve(ctx.F, own->GetPointer());
    // Stops at the first match: own tags {a, b} and wanted tags {c, b} give true in the second
    // round. An empty Tags list gives false.
    for (const TrovVariable& tag : VariableArray::Resolve(ctx.F, ctx.GetArray(Tags))) {
        if (ownTags.Contains(tag)) return true;
    }
    return false;
}

void CharacterHasTagsNode::GenerateListeners(ExecutionContext& ctx,
                                             const ListenerGenerationData& data) const {
    data.GenerateListener(ctx, *this, ctx.GetEntity(Entity), VariableConstants::tags);
}

TrovVariable GetCurrentHealthPercentageNode::GetOutput(ExecutionContext& ctx) const {
    const EntityRef entity = ctx.GetEntity(Entity);
    return Variables(ctx.F).GetFloat(ctx.F, entity, VariableConstants::hp) /
           Variables(ctx.F).GetFloat(ctx.F, entity, VariableConstants::max_hp);
}

void GetCurrentHealthPercentageNode::GenerateListeners(ExecutionContext& ctx,
                                                       const ListenerGenerationData& data) const {
    const EntityRef entity = ctx.GetEntity(Entity);
    // The quotient changes with either variable, so each needs its own listener.
    data.GenerateListener(ctx, *this, entity, VariableConstants::hp);
    data.GenerateListener(ctx, *this, entity, VariableConstants::max_hp);
}

TrovVariable GetFixedVariableNode::GetOutput(ExecutionContext& ctx) const {
    // The derived class chooses _variable in its constructor. It is not among the listed fields,
    // unlike Entity.
    return Variables(ctx.F).GetVariable(ctx.F, ctx.GetEntity(Entity), _variable);
}

void GetFixedVariableNode::GenerateListeners(ExecutionContext& ctx,
                                             const ListenerGenerationData& data) const {
    data.GenerateListener(ctx, *this, ctx.GetEntity(Entity), _variable);
}

TrovVariable GetHitTagsFromAttackNode::GetOutput(ExecutionContext& ctx) const {
    const VariableArrayPtr tags = VariableArray::CreateTemporary(ctx.F);
    for (const AssetRef<Tag> tag : CombatInfo::GetHitTagsFromAttack(
             ctx.F, ctx.GetEntity(A), ctx.GetEnum32<AttackType>(B), ctx.GetEnum32(C), 0)) {
        VariableArray::Resolve(ctx.F, tags).Add(tag);
    }
    return tags;
}

void EntityPassesFilterNode::Initialize(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const EntityRef entity = ctx.GetDataStoreEntity(*this);
    // The tag lists are loaded for the same entity that holds the component, so both use the data
    // store entity.
    f.Set(entity, EntityFilterComponent{{.TeamFilter = EntityFilter.TeamFilter,
                                         .AcceptTags = EntityFilter.AcceptTags.Load(f, entity),
                                         .RejectTags = EntityFilter.RejectTags.Load(f, entity),
                                         .RequireTags = EntityFilter.RequireTags.Load(f, entity)}});
}

TrovVariable EntityPassesFilterNode::GetOutput(ExecutionContext& ctx) const {
    // This is answered before the candidate is read, so Filter_Candidate is not needed for it.
    if (EntityFilter.TeamFilter == TeamFilter::Any) return true;
    const EntityRef candidate =
        Variables(ctx.F)
            .GetVariable(ctx.F, ctx.ScriptEntity, GameMessageConstants::Filter_Candidate)
            .GetEntity();
    const auto* team = ctx.F.TryGet<TeamMember>(candidate);
    const auto* own = ctx.F.TryGet<TeamMember>(ctx.ScriptOwner);
    // An entity without a team fails every remaining filter, even one that asks for opponents.
    if (!team || !own) return false;
    // Any filter other than Allied passes when the teams differ. For teams 1 and 2, Allied
    // compares false with true and rejects, while another filter compares false with false and
    // accepts.
    return (team->TeamID == own->TeamID) == (EntityFilter.TeamFilter == TeamFilter::Allied);
}

}  // namespace simulation
