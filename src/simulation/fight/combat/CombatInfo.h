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

/// How a fighter fights: the abilities behind its animation states, and its special attacks.
class CombatInfo : public AssetObject {
public:
    std::vector<CombatAbilityMapping> Mapping;
    std::vector<AssetRef<SpecialAttack>> SpecialAttacks;
    AssetRef<CharacterAttackInfo> AttackInfo;
    OBJECT_FIELDS(CombatInfo, AssetObject, Mapping, SpecialAttacks, AttackInfo)

    void Loaded(AssetDatabase& assets) override;

    /// Null if nothing is mapped to the animation.
    AssetRef<AbilityData> GetAbilityData(std::string_view animName) const;
    bool HasAbilityData(std::string_view animName) const {
        return static_cast<bool>(GetAbilityData(animName));
    }
    bool HasSpecialAttack(AssetRef<SpecialAttack> special) const;

    // What a fighter's attack is made of. An attack that isn't there has no ability, hits or tags.

    /// Takes a valid override of the attack's animation into account.
    static AssetRef<AbilityData> GetAbilityDataRef(Frame& f, EntityRef fighter, AttackType type,
                                                   int32_t index);
    /// The tags of the attack's `hitIndex`-th hit.
    static std::span<const AssetRef<Tag>> GetHitTagsFromAttack(Frame& f, EntityRef fighter,
                                                               AttackType type, int32_t index,
                                                               int32_t hitIndex);
    static FP GetLastHitFrameFromAttack(Frame& f, EntityRef fighter, AttackType type,
                                        int32_t index);
    static FP GetLastHitHitStunTimeFromAttack(Frame& f, EntityRef fighter, AttackType type,
                                              int32_t index);

    // What a fighter's hit is worth by the global tuning.

    /// Specials are tuned by what they cost, whatever slot they are in.
    static int32_t GetTuningAttackIndex(const Frame& f, EntityRef fighter, AttackType type,
                                        int32_t index);
    /// Before any modifier.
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

    std::unordered_map<std::string_view, Ability> _abilities;  // by animation
};

/// A fighter's own combat info.
namespace CombatUtils {
/// Null if the entity has none.
const CombatInfo* GetCombatInfo(const Frame& f, EntityRef fighter);
AssetRef<AbilityData> GetAbilityFromAnimState(const Frame& f, EntityRef fighter,
                                              AssetRef<AnimString> anim);
AssetRef<AbilityData> GetAbilityFromAnimState(const Frame& f, EntityRef fighter,
                                              std::string_view animName);
/// Whether the fighter can do what the animation stands for.
inline bool HasAbilityForAnimState(const Frame& f, EntityRef fighter, AssetRef<AnimString> anim) {
    return static_cast<bool>(GetAbilityFromAnimState(f, fighter, anim));
}
}  // namespace CombatUtils

struct BasicAttackInfo {
    std::string Name;
    std::vector<AssetRef<Tag>> Tags;
    FIELDS(BasicAttackInfo, Name, Tags)
};

/// Describes a fighter's basic attacks for screens.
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
