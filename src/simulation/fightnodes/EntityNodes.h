#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that create, move, find and remove entities.
namespace simulation {

class SpawnEntityActionNode : public TrovActionNode {
public:
    InputValuePort SpawnPosition, SpawnRotation, Owner;
    AssetRef<simulation::EntityPrototype> EntityPrototype;
    AssetRef<PetName> EntityName;  // if set, the owner's own pet of this name is used instead
    AssetRef<VariableDef> OutEntity;
    bool IsAttack = false;  // its hits count as part of the owner's current attack
    OBJECT_FIELDS(SpawnEntityActionNode, TrovActionNode, SpawnPosition, SpawnRotation, Owner,
                  EntityPrototype, EntityName, OutEntity, IsAttack)
    void Execute(ExecutionContext& ctx) const override;
};

class DestroyEntityNode : public TrovActionNode {
public:
    InputValuePort Entity;
    OBJECT_FIELDS(DestroyEntityNode, TrovActionNode, Entity)
    void Execute(ExecutionContext& ctx) const override;
};

/// Makes an entity inactive. Doesn't continue the flow.
class DeactivateEntityNode : public TrovActionNode {
public:
    InputValuePort Entity;
    OBJECT_FIELDS(DeactivateEntityNode, TrovActionNode, Entity)
    void Execute(ExecutionContext& ctx) const override;
};

/// Moves an entity to a position, which may itself move, at a given speed or within a duration.
class MoveEntityNode : public UpdatingStateNode<ActiveMoveEntityNodeComponent> {
public:
    OutputFlowPort OnFinished;
    InputValuePort StartLocation, TargetLocation, MoveEntity, Duration, Speed;
    InputValuePort Padding;  // the distance at which the target counts as reached
    bool RemainActiveWhenFinished = false;
    OBJECT_FIELDS(MoveEntityNode, TrovStateNode, OnFinished, StartLocation, TargetLocation,
                  MoveEntity, Duration, Speed, Padding, RemainActiveWhenFinished)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveMoveEntityNodeComponent& state) const override;
};

/// Makes the presentation keep a bone of the target's model at a position.
class AttachBoneToPositionNode : public LateUpdatingStateNode<ActiveAttachBoneToPositionComponent> {
public:
    InputValuePort Target, AttachPosition;
    AssetRef<AttachmentName> Bone;
    OBJECT_FIELDS(AttachBoneToPositionNode, TrovStateNode, Target, AttachPosition, Bone)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleLateUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                          ActiveAttachBoneToPositionComponent& state) const override;
};

/// Maintains a list of the active entities around a position. The filter is evaluated for each
/// candidate, which it reads from the script's `Filter_Candidate`.
class FindTargetsStateNode : public UpdatingStateNode<ActiveFindTargetsNodeComponent> {
public:
    InputValuePort Position, Radius, Filter;
    AssetRef<VariableDef> OutVariable;
    bool AllowTargetsToBeRemoved = false;
    FP DelayBeforeRemoval;  // in seconds
    simulation::UpdatePeriod UpdatePeriod = simulation::UpdatePeriod::Fastest;
    OBJECT_FIELDS(FindTargetsStateNode, TrovStateNode, Position, Radius, Filter, OutVariable,
                  AllowTargetsToBeRemoved, DelayBeforeRemoval, UpdatePeriod)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveFindTargetsNodeComponent& state) const override;

private:
    void Scan(ExecutionContext& ctx, const ActiveFindTargetsNodeComponent& state) const;
    bool Passes(ExecutionContext& ctx, EntityRef candidate, FPVector3 position) const;
};

}  // namespace simulation
