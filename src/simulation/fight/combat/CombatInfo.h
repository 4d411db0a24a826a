#pragma once

#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "simulation/fight/combat/HitDamageInfo.h"
#include "simulation/model/AssetClasses.h"
#include "simulation/model/Enums.h"

namespace simulation {

struct CombatAbilityMapping {
    std::string AnimName;
    AssetRef<simulation::AbilityData> AbilityData;
    FIELDS(CombatAbilityMapping, AnimName, AbilityData)
};

/// Defines how a fighter fights: the abilities behind its animation states, and its special
/// attacks.
class CombatInfo : public AssetObject {
public:
    std::vector<CombatAbilityMapping> Mapping;
    std::vector<AssetRef<SpecialAttack>> SpecialAttacks;
    AssetRef<CharacterAttackInfo> AttackInfo;
    OBJECT_FIELDS(CombatInfo, AssetObject, Mapping, SpecialAttacks, AttackInfo)

    void Loaded(AssetDatabase& assets) override;

    /// Returns null if nothing is mapped to the animation.
    AssetRef<AbilityData> GetAbilityData(std::string_view animName) const;
    bool HasAbilityData(std::string_view animName) const {
        return static_cast<bool>(GetAbilityData(animName));
    }
    bool HasSpecialAttack(AssetRef<SpecialAttack> special) const;

    // These describe a fighter's attack. An attack that doesn't exist has no ability, hits or tags.

    /// Respects a valid override of the attack's animation.
    static AssetRef<AbilityData> GetAbilityDataRef(Frame& f, EntityRef fighter, AttackType type,
                                                   int32_t index);
    /// Returns the tags of the hit with index `hitIndex`.
    static std::span<const AssetRef<Tag>> GetHitTagsFromAttack(Frame& f, EntityRef fighter,
                                                               AttackType type, int32_t index,
                                                               int32_t hitIndex);
    static FP GetLastHitFrameFromAttack(Frame& f, EntityRef fighter, AttackType type,
                                        int32_t index);
    static FP GetLastHitHitStunTimeFromAttack(Frame& f, EntityRef fighter, AttackType type,
                                              int32_t index);

    // These read the value of a fighter's hit from the global tuning.

    /// Specials are tuned by their cost, regardless of the slot that they are in.
    static int32_t GetTuningAttackIndex(const Frame& f, EntityRef fighter, AttackType type,
                                        int32_t index);
    /// Returns the damage before any modifiers.
    static FP GetHitDamage(Frame& f, EntityRef attacker, AttackType type, int32_t index,
                           std::span<const AssetRef<Tag>> damageTags);
    static HitGains GetHitGains(const Frame& f, EntityRef fighter, AttackType type, int32_t index,
                                bool isBlocked);

private:
    struct Ability {
        AssetRef<AbilityData> Data;
        std::vector<const HitEventEffectData*> Hits;
        const HitEventEffectData* LastHit = nullptr;
    };
    static const Ability* FindAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index);

    std::unordered_map<std::string_view, Ability> _abilities;  // by animation name
};

/// Access to the fighter's own combat info.
namespace CombatUtils {
/// Returns null if the entity has none.
const CombatInfo* GetCombatInfo(const Frame& f, EntityRef fighter);
AssetRef<AbilityData> GetAbilityFromAnimState(const Frame& f, EntityRef fighter,
                                              AssetRef<AnimString> anim);
AssetRef<AbilityData> GetAbilityFromAnimState(const Frame& f, EntityRef fighter,
                                              std::string_view animName);
/// Returns whether the fighter has the ability behind an animation.
inline bool HasAbilityForAnimState(const Frame& f, EntityRef fighter, AssetRef<AnimString> anim) {
    return static_cast<bool>(GetAbilityFromAnimState(f, fighter, anim));
}
}  // namespace CombatUtils

struct BasicAttackInfo {
    std::string Name;
    std::vector<AssetRef<Tag>> Tags;
    FIELDS(BasicAttackInfo, Name, Tags)
};

/// Describes a fighter's basic attacks, for display.
class CharacterAttackInfo : public AssetObject {
public:
    std::vector<BasicAttackInfo> LightAttacks;
    std::vector<BasicAttackInfo> MediumAttacks;
    std::vector<BasicAttackInfo> HeavyAttacks;
    std::vector<BasicAttackInfo> AerialAttacks;
    std::vector<BasicAttackInfo> TagInAttacks;
    OBJECT_FIELDS(CharacterAttackInfo, AssetObject, LightAttacks, MediumAttacks, HeavyAttacks,
                  AerialAttacks, TagInAttacks)
};

}  // namespace simulation
