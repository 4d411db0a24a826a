/*
 * Works out from how far away a move can hit, by reading the effects of its ability.
 * GetEffectiveRange finds the animation that an intent would start, then the ability behind it,
 * and has GetMoveData derive the numbers. The result is stored with the fighter by animation, so
 * later calls skip the derivation. The range is that of the first hit plus the way the fighter
 * slides before it.
 */
#include "simulation/fight/combat/ActionSystems.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/effects/FighterEffects.h"
#include "simulation/fight/effects/VariableEffects.h"
#include "simulation/fight/fighters/AttackStates.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/opponent/AIActions.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/variables/VariableConstants.h"

namespace simulation::AIActions {

namespace {

/// Returns the animation of the move that the intent would start now, or null if there is none.
AssetRef<AnimString> GetAnimStateForIntent(Frame& f, EntityRef fighter, IntentType intent,
                                           int32_t specialIndex) {
    ActionSlot slot;
    switch (intent) {
        case IntentType::LightAttack:
            // The range of a light or medium attack is that of the next one in the chain, so it
            // can change from one attack to the next.
            slot = {ActionType::LightAttack, FightingUtils::GetNextLightIndex(f, fighter)};
            break;
        case IntentType::MediumAttack:
            slot = {ActionType::MediumAttack, FightingUtils::GetNextMediumIndex(f, fighter)};
            break;
        case IntentType::Special:
            slot = {ActionType::Special, specialIndex};
            break;
        case IntentType::Launcher:
            slot = {ActionType::Launcher};
            break;
        case IntentType::Throw:
            slot = {ActionType::Throw};
            break;
        case IntentType::ChargeUpAction:
            slot = {ActionType::ChargeUpAction};
            break;
        default:
            return {};
    }
    const auto* overrides = f.TryGet<ActionsOverrideComponent>(fighter);
    if (!overrides) return {};
    // The slot is replaced first, since the animation follows from it. The animation can then be
    // replaced in turn.
    slot = ActionsOverrideSystem::GetOverride(f, *overrides, slot);
    return FightingUtils::OverrideAnimation(
        f, fighter,
        FighterStateAttack::GetAnim(ActionsProcessorSystem::GetAttackType(slot.Action),
                                    slot.AttackIndex));
}

}  // namespace

AIMoveData GetMoveData(const Frame& f, const AbilityData& ability) {
    constexpr FP kRangeWithoutHits = 2;
    AIMoveData move;
    const EffectData* firstHit = nullptr;
    const HitEventEffectData* lastHit = nullptr;
    FP recoveryEnd;
    for (const AssetRef<EffectData> reference : ability.EffectData) {
        const EffectData* effect = f.FindAsset(reference);
        const auto* hit = dynamic_cast<const HitEventEffectData*>(effect);
        const auto* projectile = dynamic_cast<const SpawnProjectileEffectData*>(effect);
        const auto* attribute = dynamic_cast<const AttributeEffectData*>(effect);
        // Of several effects with the same start, the first in the list counts as the first hit.
        // For the last hit below it is the last in the list.
        if ((hit || projectile) && (!firstHit || effect->StartTime < firstHit->StartTime)) {
            firstHit = effect;
            move.FirstHitRange = hit ? hit->Range : FightingConstants::kIndefinitely;
        }
        if (hit && (!lastHit || hit->StartTime >= lastHit->StartTime)) lastHit = hit;
        if (attribute && attribute->Variable == VariableConstants::attack_window) {
            // Keeps the latest end of the attack windows. A window from 0.1 that lasts 0.5 ends at
            // 0.6; with the last hit at 0.3, the recovery is 0.3.
            recoveryEnd = Max(recoveryEnd, attribute->StartTime + attribute->Duration);
        }
    }
    if (lastHit) {
        move.LastHitTime = lastHit->StartTime;
        move.LastHitBlockStun = lastHit->BlockStunTime;
    }
    move.RecoveryAfterLastHit = recoveryEnd - move.LastHitTime;
    if (!firstHit) {
        move.FirstHitRange = kRangeWithoutHits;
        return move;
    }
    move.Startup = firstHit->StartTime;
    // A projectile already has kIndefinitely as its range, so slides are not added.
    if (dynamic_cast<const SpawnProjectileEffectData*>(firstHit)) return move;
    for (const AssetRef<EffectData> reference : ability.EffectData) {
        const auto* slide = f.FindAsset(AssetRef<SlideEffectData>(reference));
        // Effects that are not slides give null here. A slide that starts with the first hit or
        // later brings the fighter no closer in time.
        if (!slide || slide->StartTime >= move.Startup) continue;
        // Only the part of the slide before the hit counts. A slide of 2 that starts at 0.1 and
        // lasts 0.4 is half done when the hit comes at 0.3, which adds 1. Min keeps a finished
        // slide at its full distance.
        move.SlideUntilFirstHit +=
            slide->Distance * Min((move.Startup - slide->StartTime) / slide->Duration, 1);
    }
    return move;
}

FP GetEffectiveRange(Frame& f, EntityRef fighter, IntentType intent, int32_t specialIndex) {
    const AssetRef<AnimString> anim = GetAnimStateForIntent(f, fighter, intent, specialIndex);
    if (!anim) return -1;
    const auto cached = f.Resolve(f.Add<CachedMoveDataComponent>(fighter).MoveData);
    // The key is the animation after all overrides, so a replaced move gets its own entry.
    const AIMoveData* move = cached.TryGet(anim);
    if (!move) {
        const AbilityData* ability =
            f.FindAsset(CombatUtils::GetAbilityFromAnimState(f, fighter, anim));
        if (!ability) return -1;
        move = &cached.Add(anim, GetMoveData(f, *ability));
    }
    return move->FirstHitRange + move->SlideUntilFirstHit;
}

}  // namespace simulation::AIActions
