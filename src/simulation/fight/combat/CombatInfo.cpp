/*
 * Indexes a fighter's abilities by animation name when the asset is loaded, and answers questions
 * about its attacks from that index and from the global hit tuning. An attack given by type and
 * index is turned into an animation, then into the fighter's override of it, and its name finds
 * the ability. Loaded has to run before any lookup, since the index is empty until then. Missing
 * data isn't an error here: lookups return null references, empty spans or default values.
 */
#include "simulation/fight/combat/CombatInfo.h"

#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/VariableConstants.h"

namespace simulation {

void CombatInfo::Loaded(AssetDatabase& assets) {
    for (const CombatAbilityMapping& mapping : Mapping) {
        // The key is a view of the name stored in Mapping, so Mapping must not change after
        // loading. If a name occurs twice, the later mapping replaces the earlier one together
        // with its hits. The entry is made before the data is looked up, so an ability whose data
        // can't be found keeps its reference but has no hits.
        Ability& ability = _abilities[mapping.AnimName] = {.Data = mapping.AbilityData};
        const AbilityData* data = assets.Find(mapping.AbilityData);
        if (!data) continue;
        for (const AssetRef<EffectData> effect : data->EffectData) {
            // Effects that aren't hit events are skipped, so a hit index counts hits only. If the
            // first effect is no hit and the second is one, the second becomes hit 0.
            const auto* hit = assets.Find(AssetRef<HitEventEffectData>(effect));
            if (!hit) continue;
            ability.Hits.push_back(hit);
            // If several hits are marked as last, the final one in the list counts. If none is,
            // LastHit stays null and the getters for it return a default value.
            if (hit->IsLastHit) ability.LastHit = hit;
        }
    }
}

AssetRef<AbilityData> CombatInfo::GetAbilityData(std::string_view animName) const {
    const auto found = _abilities.find(animName);
    return found == _abilities.end() ? AssetRef<AbilityData>() : found->second.Data;
}

bool CombatInfo::HasSpecialAttack(AssetRef<SpecialAttack> special) const {
    return std::ranges::find(SpecialAttacks, special) != SpecialAttacks.end();
}

const CombatInfo::Ability* CombatInfo::FindAttack(Frame& f, EntityRef fighter, AttackType type,
                                                  int32_t index) {
    const CombatInfo* info = CombatUtils::GetCombatInfo(f, fighter);
    // The override is applied before the lookup, so the ability found belongs to the animation
    // that replaces the usual one.
    const AnimString* anim = f.FindAsset(FightingUtils::OverrideAnimation(
        f, fighter, AnimConstants::GetAnimStringFromAttack(type, index)));
    if (!info || !anim) return nullptr;
    const auto found = info->_abilities.find(anim->Value);
    // The pointer leads into the index of the loaded asset, so callers must not keep it longer
    // than the asset.
    return found == info->_abilities.end() ? nullptr : &found->second;
}

AssetRef<AbilityData> CombatInfo::GetAbilityDataRef(Frame& f, EntityRef fighter, AttackType type,
                                                    int32_t index) {
    const Ability* ability = FindAttack(f, fighter, type, index);
    return ability ? ability->Data : AssetRef<AbilityData>();
}

std::span<const AssetRef<Tag>> CombatInfo::GetHitTagsFromAttack(Frame& f, EntityRef fighter,
                                                                AttackType type, int32_t index,
                                                                int32_t hitIndex) {
    const Ability* ability = FindAttack(f, fighter, type, index);
    // Any index outside the ability's hits, including a negative one, gives an empty span.
    // Otherwise the span views the tags of the hit asset and owns nothing.
    if (!ability || hitIndex < 0 || hitIndex >= std::ssize(ability->Hits)) return {};
    return ability->Hits[hitIndex]->Tags.Values;
}

FP CombatInfo::GetLastHitFrameFromAttack(Frame& f, EntityRef fighter, AttackType type,
                                         int32_t index) {
    const Ability* ability = FindAttack(f, fighter, type, index);
    return ability && ability->LastHit ? ability->LastHit->StartTime : FP();
}

FP CombatInfo::GetLastHitHitStunTimeFromAttack(Frame& f, EntityRef fighter, AttackType type,
                                               int32_t index) {
    const Ability* ability = FindAttack(f, fighter, type, index);
    return ability && ability->LastHit ? ability->LastHit->HitStunTime : FP();
}

int32_t CombatInfo::GetTuningAttackIndex(const Frame& f, EntityRef fighter, AttackType type,
                                         int32_t index) {
    if (type != AttackType::Special && type != AttackType::AirSpecial) return index;
    const auto* special = f.FindAsset(FightingUtils::GetSpecialAttack(f, fighter, index));
    // Costs start at one bar and tuning entries at 0, so a special that costs 3 bars uses entry 2
    // in either slot. If the special can't be found, the slot index is used as it is.
    return special ? special->CostInBars - 1 : index;
}

FP CombatInfo::GetHitDamage(Frame& f, EntityRef attacker, AttackType type, int32_t index,
                            std::span<const AssetRef<Tag>> damageTags) {
    const FP stat = DamageTypeVariable::AccumulateStatForDamageTags(
        f, attacker, DamageTypeVariableConstants::Stat_Damage, damageTags);
    const auto* specials = f.TryGet<SpecialsComponent>(attacker);
    FP modifier;
    if (specials && (type == AttackType::Special || type == AttackType::AirSpecial)) {
        // The fighter's own percentages are chosen by slot and not by cost, unlike the tuning
        // below.
        if (index == 0) modifier = specials->Special1DamagePercent;
        if (index == 1) modifier = specials->Special2DamagePercent;
    }
    const HitDamageInfo* tuning = HitDamageInfo::Get(f);
    // A modifier of zero means that the fighter has no value of its own for this attack, so the
    // tuning supplies it. Attacks other than specials always take this way.
    if (modifier == 0 && tuning) {
        modifier = tuning->Find(type, GetTuningAttackIndex(f, attacker, type, index)).Damage;
    }
    // A modifier of 1.5 and a damage stat of 200 give 300.
    return modifier * stat;
}

HitGains CombatInfo::GetHitGains(const Frame& f, EntityRef fighter, AttackType type, int32_t index,
                                 bool isBlocked) {
    const HitDamageInfo* tuning = HitDamageInfo::Get(f);
    if (!tuning) return {};
    // The index is translated as for damage, so both values of a special come from the same tuning
    // entry.
    return tuning->Find(type, GetTuningAttackIndex(f, fighter, type, index)).GetGains(isBlocked);
}

const CombatInfo* CombatUtils::GetCombatInfo(const Frame& f, EntityRef fighter) {
    const auto* combat = f.TryGet<CombatComponent>(fighter);
    return combat ? f.FindAsset(combat->Info) : nullptr;
}

AssetRef<AbilityData> CombatUtils::GetAbilityFromAnimState(const Frame& f, EntityRef fighter,
                                                           AssetRef<AnimString> anim) {
    const AnimString* name = f.FindAsset(anim);
    return name ? GetAbilityFromAnimState(f, fighter, name->Value) : AssetRef<AbilityData>();
}

AssetRef<AbilityData> CombatUtils::GetAbilityFromAnimState(const Frame& f, EntityRef fighter,
                                                           std::string_view animName) {
    const CombatInfo* info = GetCombatInfo(f, fighter);
    return info ? info->GetAbilityData(animName) : AssetRef<AbilityData>();
}

}  // namespace simulation
