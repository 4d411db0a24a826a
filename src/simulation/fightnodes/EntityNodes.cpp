/*
 * Runs the script nodes that spawn, remove, move and search for entities. Action nodes do their
 * work in Execute, while state nodes set up their component in TryBegin and work from it in their
 * update handlers. Moving an entity and destroying it are only requested here, by adding
 * components, not by changing the transform or deleting the entity. FindTargetsStateNode keeps its
 * result in a script variable and its timers in its state component.
 */
#include "simulation/fightnodes/EntityNodes.h"

#include "simulation/core/Log.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/Pets.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/UpdatePeriod.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

void SpawnEntityActionNode::Execute(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const EntityRef owner = ctx.GetEntity(Owner);
    const simulation::EntityPrototype* prototype =
        PetOwnerInfo::FindPrototype(f, owner, EntityName, EntityPrototype);
    // Without a prototype the flow still goes on, with nothing spawned and OutEntity left as it
    // was.
    if (!prototype) return ctx.Flow(Out);
    const EntityRef entity = EntityUtils::Create(f, prototype);
    f.Add<SpawnedFlagComponent>(entity);
    f.Set(entity, PetComponent{.Owner = owner});
    f.Get<Transform3D>(owner);  // throws if it has none
    // Keeps the prototype's own rotation unless SpawnRotation is given; the position is replaced
    // either way.
    const auto* own = f.TryGet<Transform3D>(entity);
    Transform3D transform = own ? *own : Transform3D();
    transform.Position = ctx.GetVector(SpawnPosition);
    if (const auto rotation = ctx.TryGetVector(SpawnRotation)) {
        transform.Rotation = FPQuaternion::Euler(*rotation);
    }
    f.Set(entity, transform);
    if (const auto* member = f.TryGet<TeamMember>(owner)) f.Set(entity, TeamMember(*member));
    const auto attack = FightingUtils::TryGetCurrentAttackAbility(f, owner);
    if (IsAttack && attack) {
        f.Set(entity, AbilityEntityComponent{
                          .AbilityInstanceID = attack->InstanceID,
                          .AttackType = attack->Type,
                          .AttackIndex = attack->Index,
                          .AttackStartFrame = attack->StartFrame,
                          .FirstHitFinished = FightingUtils::GetAndUpdateIsFirstHit(f, owner)});
    }
    // Must be set before Out runs, since the nodes behind it may read the new entity from this
    // variable.
    if (OutEntity) Variables(f).SetVariable(f, ctx.ScriptEntity, OutEntity, entity);
    ctx.Flow(Out);
}

void DestroyEntityNode::Execute(ExecutionContext& ctx) const {
    const EntityRef entity = ctx.GetEntity(Entity);
    // Marks the entity instead of destroying it on the spot, so the nodes that run next can still
    // refer to it.
    if (ctx.F.Exists(entity)) ctx.F.Set(entity, UnspawnComponent());
    ctx.Flow(Out);
}

void DeactivateEntityNode::Execute(ExecutionContext& ctx) const {
    ctx.F.Remove<IsActiveComponent>(ctx.GetEntity(Entity));
}

namespace {

const Transform3D* GetTransform(const Frame& f, EntityRef entity) {
    const auto* transform = f.TryGet<Transform3D>(entity);
    if (!transform) Log::Error("Target of move entity node missing Transform3D");
    return transform;
}

}  // namespace

bool MoveEntityNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    const EntityRef entity = ctx.GetEntity(MoveEntity);
    if (!GetTransform(ctx.F, entity)) return false;
    ctx.F.Set(entity, MoveToPositionTempComponent{ctx.GetVector(StartLocation)});
    ctx.F.Add<ActiveMoveEntityNodeComponent>(stateEntity);
    return true;
}

void MoveEntityNode::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                  ActiveMoveEntityNodeComponent& state) const {
    Frame& f = ctx.F;
    const EntityRef entity = ctx.GetEntity(MoveEntity);
    // Comes before the timer, so time spent frozen doesn't use up Duration.
    if (f.Has<FreezeComponent>(entity)) return;
    state.TimeElapsed += f.DeltaTime();
    const Transform3D* transform = GetTransform(f, entity);
    if (!transform) return;
    const FPVector3 way = ctx.GetVector(TargetLocation) - transform->Position;
    FPVector3 step = way;
    if (const auto speed = ctx.TryGetFP(Speed)) {
        // Min keeps the last step from overshooting: at a speed of 120 and 60 ticks a second a
        // step is 2, but with 1.5 left it is 1.5.
        step = Normalize(way) * Min(f.DeltaTime() * *speed, way.Magnitude());
    } else {
        // Spreads the rest of the way over the rest of the time, so the step adapts when the
        // target moves. With 4.5 units and three ticks left it is 1.5. In the last tick, or
        // without a Duration, it covers the whole way.
        const FP remaining = ctx.TryGetFP(Duration).value_or(FP(0)) - state.TimeElapsed;
        if (remaining > f.DeltaTime()) {
            step =
                FPVector3{way.X / remaining, way.Y / remaining, way.Z / remaining} * f.DeltaTime();
        }
    }
    // Adds to the movement already requested for this entity instead of replacing it.
    f.Add<MoveDeltaTempComponent>(entity).Delta += step;
    if (RemainActiveWhenFinished) return;
    const FP padding = ctx.TryGetFP(Padding).value_or(FP(0));
    // `way` was measured before this step, so the node finishes in an update that starts closer to
    // the target than Padding.
    if (Dot(way, way) >= padding * padding) return;
    ctx.Flow(OnFinished);
    ShutdownRecursive(ctx, StateShutdownReason::Ended);
}

bool AttachBoneToPositionNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    ctx.F.Set(stateEntity,
              ActiveAttachBoneToPositionComponent{
                  .Target = ctx.GetEntity(Target),
                  .Bone = Bone,
                  .AttachPosition = ctx.TryGetVector(AttachPosition).value_or(FPVector3())});
    return true;
}

void AttachBoneToPositionNode::HandleLateUpdate(ExecutionContext& ctx, EntityRef,
                                                ActiveAttachBoneToPositionComponent& state) const {
    // Target and Bone stay as they were in TryBegin; just the position follows its input, falling
    // back to the zero vector.
    state.AttachPosition = ctx.TryGetVector(AttachPosition).value_or(FPVector3());
}

bool FindTargetsStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    constexpr FP kAtOnce = FP::FromRaw(66);  // 0.001 seconds
    Frame& f = ctx.F;
    auto& state = f.Add<ActiveFindTargetsNodeComponent>(stateEntity);
    state.TimeUntilNextUpdate = UpdatePeriodExtentions::GetPeriodFP(UpdatePeriod, f.UpdateRate());
    // Without this dictionary Scan drops a target as soon as it fails, so it is allocated just for
    // a delay worth counting.
    if (AllowTargetsToBeRemoved && DelayBeforeRemoval > kAtOnce) {
        f.Allocate(state.EntitiesPendingRemoval);
    }
    Scan(ctx, state);
    return true;
}

void FindTargetsStateNode::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                        ActiveFindTargetsNodeComponent& state) const {
    state.TimeUntilNextUpdate -= ctx.F.DeltaTime();
    if (state.TimeUntilNextUpdate > 0) return;
    state.TimeUntilNextUpdate =
        UpdatePeriodExtentions::GetPeriodFP(UpdatePeriod, ctx.F.UpdateRate());
    Scan(ctx, state);
}

bool FindTargetsStateNode::Passes(ExecutionContext& ctx, EntityRef candidate,
                                  FPVector3 position) const {
    // Z is ignored. The squared comparison includes the edge: with a radius of 3, a way of (3, 0)
    // gives 9 and passes.
    const FPVector2 way = (position - ctx.GetVector(Position)).XY();
    const FP radius = ctx.GetFP(Radius);
    if (Dot(way, way) > radius * radius) return false;
    Variables(ctx.F).SetVariable(ctx.F, ctx.ScriptEntity, GameMessageConstants::Filter_Candidate,
                                 candidate);
    return ctx.GetBool(Filter);
}

void FindTargetsStateNode::Scan(ExecutionContext& ctx,
                                const ActiveFindTargetsNodeComponent& state) const {
    Frame& f = ctx.F;
    VariablesService& variables = Variables(f);
    const auto found = variables.TryGetVariable(f, ctx.ScriptEntity, OutVariable);
    // A variable that holds no array yet gets a new one, and must then be written even if no
    // entity is found.
    bool isChanged = !found || found->Type != VariableType::ArrayPtr;
    const VariableArrayPtr array =
        isChanged ? VariableArray::CreateTemporary(f) : found->GetPointer();
    const QDictionary<EntityRef, FP> leaving = f.Resolve(state.EntitiesPendingRemoval);
    for (auto [entity, transform, active] : f.Filter<Transform3D, IsActiveComponent>()) {
        // Set for any active entity with a transform, whether or not the list changes.
        isChanged = true;
        const bool passes = Passes(ctx, entity, transform.Position);
        // Resolved after Passes, which writes a variable and evaluates the filter, rather than
        // held across it.
        const auto list = VariableArray::Resolve(f, array);
        const int index = list.IndexOf(entity);
        if (index < 0) {
            if (passes) list.Add(entity);
        } else if (!passes && AllowTargetsToBeRemoved) {
            if (state.EntitiesPendingRemoval) {
                // Adds one tick for each scan that the target fails. With a delay of 0.06 and 60
                // ticks a second, three scans give 0.05 and the fourth about 0.067, which removes
                // it.
                FP& time = leaving.GetOrAdd(entity);
                time += f.DeltaTime();
                if (time < DelayBeforeRemoval) continue;
                leaving.Remove(entity);
            }
            list.RemoveAt(index);
        }
    }
    // The variable takes ownership of the array.
    if (isChanged) variables.SetVariable(f, ctx.ScriptEntity, OutVariable, array, true);
}

}  // namespace simulation
