/*
 * Turns the input ports of fight nodes into hit data. Two of the nodes share CreateHit, which
 * builds a fresh entity holding a HitEvent: one hands that entity to a projectile launch, the
 * other fills in who attacked and leaves the hit in the frame. The third node creates no hit and
 * instead stores nullable overrides on the instigator. The difference between an input without a
 * value and an input of 0 matters throughout, so defaults are applied at the point of use and not
 * in the shared reader.
 */
#include "simulation/fightnodes/HitEffectNodes.h"

#include "simulation/fight/effects/FighterEffects.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/Pets.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

// Keeps "no value" apart from 0 by returning an empty NullableFP. Callers that need a number add
// their own ValueOr, while the override node passes the empty state on.
NullableFP TryGet(ExecutionContext& ctx, const InputValuePort& port) {
    const auto value = ctx.TryGetFP(port);
    return value ? NullableFP(*value) : NullableFP();
}

}  // namespace

// Reads the ports in the given context and returns the new entity. The static data is checked
// before the entity is created, so the exception leaves no half-built hit in the frame. Inputs
// without a value become 0, except for the gravity scales and KnockbackOnBlock, which stays empty
// so that it can be told apart from a knockback of 0.
EntityRef HitEventNode::CreateHit(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const HitEventEffectData* data = f.FindAsset(StaticData);
    if (!data) throw base::InvalidOperationError("No static data for the hit");
    const auto get = [&ctx](const InputValuePort& port) { return TryGet(ctx, port).ValueOr(0); };
    // Also the fallback for the fall scale below. With a rise scale of 0.5 and no fall scale, both
    // are 0.5; with neither, both are 1; with only a fall scale of 2, the rise stays at 1.
    const FP riseScale = TryGet(ctx, KnockupGravityScale).ValueOr(1);

    const EntityRef entity = EntityUtils::Create(f);
    HitEvent hit{.HitEntity = entity};
    hit.HitData = {
        .HitStunTime = get(HitStunTime),
        .BlockStunTime = get(BlockStunTime),
        .FreezeTime = get(FreezeTime),
        .Knockback = get(Knockback),
        .KnockbackOnBlock = TryGet(ctx, KnockbackOnBlock),
        .ExtraAirborneKnockback = get(ExtraAirborneKnockback),
        .Knockup = get(Knockup),
        .KnockupRiseGravityScale = riseScale,
        .KnockupFallGravityScale = TryGet(ctx, KnockupFallGravityScale).ValueOr(riseScale),
        .KnockupFloatTime = get(KnockupFloatTime),
        .ExtraAirborneKnockup = get(ExtraAirborneKnockup),
        .HeightOffset = get(HeightOffset),
        .Range = get(Range),
        .Damage = get(Damage),
        .ReactType = data->ReactType,
        .ReactAnimName = AnimConstants::StringToAssetRef(data->ReactionAnimName),
        .SyncReactData = data->SyncData,
        .Unblockable = ctx.TryGetBool(Unblockable).value_or(false),
        .OverrideDamage = true,
        .OriginalStaticData = StaticData};
    // Needs the entity created above, because the tags are processed for that entity. It also has
    // to come before Set, which stores the local hit including its tags.
    if (const auto tags = ctx.TryGetValue(HitTags)) {
        hit.HitData.DamageTags = Variables(f).HandlePointerVariables(f, entity, *tags);
    }
    f.Set(entity, hit);
    f.Set(entity, ChildComponent());
    return entity;
}

// Without a prototype the flow still continues, but nothing is spawned and OutEntity keeps its
// previous value. That check comes before CreateHit, so no hit entity is created for a projectile
// that doesn't exist.
void SpawnProjectileNode::Execute(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const EntityRef instigator = ctx.GetEntity(Instigator);
    const EntityPrototype* prototype =
        PetOwnerInfo::FindPrototype(f, instigator, ProjectileName, Projectile);
    if (!prototype) return ctx.Flow(Out);

    SpawnProjectileEffectData launch;
    launch.PositionOffset = ctx.TryGetVector(PositionOffset).value_or(FPVector3());
    launch.RotationOffset = ctx.TryGetVector(RotationOffset).value_or(FPVector3());
    launch.Speed = ctx.TryGetVector(Speed).value_or(FPVector3());
    launch.Priority = ctx.TryGetEnum32(Priority).value_or(0);
    launch.Piercing = ctx.TryGetBool(Piercing).value_or(false);
    launch.DisableEnvironmentCollision =
        ctx.TryGetBool(DisableEnvironmentCollision).value_or(false);
    launch.LifeTimeInSeconds = ctx.TryGetFP(Lifetime).value_or(FP(0));
    launch.KeepVisibilityOnBlock = ctx.TryGetBool(KeepVisibilityOnBlock).value_or(false);
    const EntityRef projectile =
        launch.Spawn(f, instigator, *prototype, CreateHit(ctx), 0, IsAttack);
    // Written before the flow continues, so that the nodes after this one can already read the new
    // projectile from the variable.
    if (OutEntity) Variables(f).SetVariable(f, ctx.ScriptEntity, OutEntity, projectile);
    ctx.Flow(Out);
}

// Completes the HitEvent in place: the reference points to the stored component, so the
// assignments below need no further Set.
void TriggerHitEffectNode::Execute(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const EntityRef instigator = ctx.GetEntity(Instigator);
    auto& hit = f.Get<HitEvent>(CreateHit(ctx));
    // A hit by a pet is credited to its owner, while the pet remains the source. For a pet P owned
    // by fighter A, Attacker is A and AttackSource is P; for A itself, both are A.
    const auto* pet = f.TryGet<PetComponent>(instigator);
    hit.Attacker = pet ? pet->Owner : instigator;
    hit.AttackSource = instigator;
    const auto attack = FightingUtils::TryGetCurrentAttackAbility(f, instigator);
    // The attack is looked up on the instigator, not on a pet's owner. If the node isn't part of
    // an attack or none is running, these fields keep the defaults from CreateHit.
    if (IsAttack && attack) {
        hit.AttackType = attack->Type;
        hit.AttackIndex = attack->Index;
        hit.AttackStartFrame = attack->StartFrame;
        hit.AbilityInstanceID = attack->InstanceID;
    }
    hit.HitData.TimeModifierCurve = TimeModifierCurve;
    // Tests whether the port is connected, not its value: a connected Range that yields 0 keeps
    // the range check. Without a range the height offset is dropped too, even if its input has a
    // value.
    if (!Range) {
        hit.HitData.BypassRangeCheck = true;
        hit.HitData.HeightOffset = 0;
    }
    ctx.Flow(Out);
}

// Inputs without a value stay empty here instead of becoming 0, so a connected 0 is a real
// override. The fall scale doesn't fall back to the rise scale as it does in CreateHit, and
// StaticData isn't read.
void OverrideNextHitPropertiesNode::Execute(ExecutionContext& ctx) const {
    ctx.F.Set(ctx.GetEntity(Instigator),
              OverrideHitPropertiesComponent{
                  .HitStunTime = TryGet(ctx, HitStunTime),
                  .BlockStunTime = TryGet(ctx, BlockStunTime),
                  .FreezeTime = TryGet(ctx, FreezeTime),
                  .Knockback = TryGet(ctx, Knockback),
                  .KnockbackOnBlock = TryGet(ctx, KnockbackOnBlock),
                  .ExtraAirborneKnockback = TryGet(ctx, ExtraAirborneKnockback),
                  .Knockup = TryGet(ctx, Knockup),
                  .KnockupRiseGravityScale = TryGet(ctx, KnockupGravityScale),
                  .KnockupFallGravityScale = TryGet(ctx, KnockupFallGravityScale),
                  .KnockupFloatTime = TryGet(ctx, KnockupFloatTime),
                  .ExtraAirborneKnockup = TryGet(ctx, ExtraAirborneKnockup),
                  .ReactionAnimName = ReactionAnimName,
                  .TimeModifierCurve = TimeModifierCurve});
}

}  // namespace simulation
