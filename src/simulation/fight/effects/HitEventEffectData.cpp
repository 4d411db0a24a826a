/*
 * Turns an effect's settings into a separate entity with a `HitEvent`. When the effect itself is
 * applied, `OnAdd` creates that entity, enters the attacker and the current attack, and notes it
 * on the effect's own entity, where `OnRemove` finds it again. Projectiles call `CreateHitData`
 * directly and fill in the rest themselves.
 */
#include "simulation/fight/effects/HitEventEffectData.h"

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/ScriptComponents.h"

namespace simulation {

// The attacker, the attack's data and `IsFirstHit` are left for the caller to set. `owner` becomes
// the parent, but a caller may replace it.
EntityRef HitEventEffectData::CreateHitData(Frame& f, EntityRef owner) const {
    const EntityRef entity = EntityUtils::Create(f);
    f.Set(entity, ChildComponent{.Owner = owner});
    HitEvent hit{.HitEntity = entity};
    // The hit gets its own values, so overrides can change it without touching this definition.
    // `OriginalStaticData` leads back to the definition.
    hit.HitData = {.HitStunTime = HitStunTime,
                   .BlockStunTime = BlockStunTime,
                   .FreezeTime = FreezeTime,
                   .Knockback = Knockback,
                   .KnockbackOnBlock = KnockbackOnBlock,
                   .ExtraAirborneKnockback = ExtraAirborneKnockback,
                   .Knockup = Knockup,
                   .KnockupRiseGravityScale = KnockupGravityScale,
                   .KnockupFallGravityScale = KnockupFallGravityScale,
                   .KnockupFloatTime = KnockupFloatTime,
                   .ExtraAirborneKnockup = ExtraAirborneKnockup,
                   .HeightOffset = HeightOffset,
                   .Range = Range,
                   .ReactType = ReactType,
                   .ReactAnimName = AnimConstants::StringToAssetRef(ReactionAnimName),
                   .SyncReactData = SyncData,
                   .DamageTags = Tags.Load(f, entity),
                   .Unblockable = Unblockable,
                   .IsLastHit = IsLastHit,
                   .TimeModifierCurve = TimeModifierCurve,
                   .OriginalStaticData = this};
    f.Set(entity, hit);
    return entity;
}

void HitEventEffectData::OnAdd(Frame& f, EffectInstanceComponent& instance) const {
    const EntityRef source = instance.Source;
    const EntityRef entity = CreateHitData(f, source);
    const auto attack = FightingUtils::TryGetCurrentAttackAbility(f, source);
    auto& hit = f.Get<HitEvent>(entity);
    hit.Attacker = source;
    hit.AttackSource = source;
    // Without a current attack, these fields keep their defaults.
    if (attack) {
        hit.AttackType = attack->Type;
        hit.AttackIndex = attack->Index;
        hit.AttackStartFrame = attack->StartFrame;
        hit.AbilityInstanceID = attack->InstanceID;
    }
    hit.HitData.IsFirstHit = FightingUtils::GetAndUpdateIsFirstHit(f, source);
    // The reference sits on the effect's entity and not on the target, so that several instances
    // on one target each find their own hit.
    f.Set(instance.EffectInstanceEntity, HitEffectReferenceComponent{.HitEntity = entity});
    EffectData::OnAdd(f, instance);
}

// Ends the hit together with the effect. An instance without a reference has nothing to destroy.
void HitEventEffectData::OnRemove(Frame& f, EffectInstanceComponent& instance) const {
    const auto* reference = f.TryGet<HitEffectReferenceComponent>(instance.EffectInstanceEntity);
    if (reference) f.Destroy(reference->HitEntity);
}

}  // namespace simulation
