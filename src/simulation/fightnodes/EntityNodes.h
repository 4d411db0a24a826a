#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that make, move, find and remove entities.
namespace simulation {

class SpawnEntityActionNode : public TrovActionNode {
public:
    InputValuePort SpawnPosition, SpawnRotation, Owner;
    AssetRef<simulation::EntityPrototype> EntityPrototype;
    AssetRef<PetName> EntityName;  // goes first: the owner's own pet of that name
    AssetRef<VariableDef> OutEntity;
    bool IsAttack = false;  // its hits count as the owner's present attack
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

/// The flow ends here.
class DeactivateEntityNode : public TrovActionNode {
public:
    InputValuePort Entity;
    OBJECT_FIELDS(DeactivateEntityNode, TrovActionNode, Entity)
    void Execute(ExecutionContext& ctx) const override;
};

/// Moves an entity to a place that may move as well, at a speed or within a duration.
class MoveEntityNode : public UpdatingStateNode<ActiveMoveEntityNodeComponent> {
public:
    OutputFlowPort OnFinished;
    InputValuePort StartLocation, TargetLocation, MoveEntity, Duration, Speed;
    InputValuePort Padding;  // how close is near enough
    bool RemainActiveWhenFinished = false;
    OBJECT_FIELDS(MoveEntityNode, TrovStateNode, OnFinished, StartLocation, TargetLocation,
                  MoveEntity, Duration, Speed, Padding, RemainActiveWhenFinished)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveMoveEntityNodeComponent& state) const override;
};

/// Tells the presentation to hold a bone of the target's model at a place.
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

/// Keeps a list of the active entities around a place. The filter reads each candidate from the
/// script's `Filter_Candidate`.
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
