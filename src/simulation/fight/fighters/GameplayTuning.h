#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/Enums.h"
#include "simulation/model/Strings.h"

namespace simulation {

/// Tuning that applies to all fights.
class GameplayTuning : public AssetObject {
public:
    FPVector2 OffensiveTagInOffset;
    FP DefensiveTagInOffset;
    FP MaxDistanceBetweenPlayers;
    FP MaxSeparationSpeed;
    FP KnockbackForce;
    FP ClashFreezeTime;
    FP ThrowEscapeTotalKnockback;
    FP OpeningHits_ReverseKnockbackFactor;
    FP OpeningHits_MaxReverseKnockback;
    FP LastHit_MaxReverseKnockback;
    FP KnockbackImmune_ReverseKnockbackFactor;
    FP KnockbackImmune_MaxReverseKnockback;
    FP TagTeamCooldown;
    FP EnhancedTagTeamCooldown;
    FP StartTagTeamCooldownMultiplier;
    AssetRef<EffectData> StaggerEffect;
    FP StaggerDuration;
    AssetRef<EffectData> ParryCooldownEffectData;
    FP ParryWindow;  // in frames
    FP DodgeProximityRange;
    FP DodgeWindowSeconds;
    FP DeathDoTAirBlendThreshold;
    OBJECT_FIELDS(GameplayTuning, AssetObject, OffensiveTagInOffset, DefensiveTagInOffset,
                  MaxDistanceBetweenPlayers, MaxSeparationSpeed, KnockbackForce, ClashFreezeTime,
                  ThrowEscapeTotalKnockback, OpeningHits_ReverseKnockbackFactor,
                  OpeningHits_MaxReverseKnockback, LastHit_MaxReverseKnockback,
                  KnockbackImmune_ReverseKnockbackFactor, KnockbackImmune_MaxReverseKnockback,
                  TagTeamCooldown, EnhancedTagTeamCooldown, StartTagTeamCooldownMultiplier,
                  StaggerEffect, StaggerDuration, ParryCooldownEffectData, ParryWindow,
                  DodgeProximityRange, DodgeWindowSeconds, DeathDoTAirBlendThreshold)

    /// Returns the tuning of this simulation. Throws if it has none.
    static const GameplayTuning& Get(const Frame& f);
};

/// The initial stats of a fighter or a team.
class CharacterStats : public AssetObject {
public:
    FP Health;
    FP MaxEnergy;
    FP HealthRegenModifier;
    FP Damage;
    FP BlockProficiency;
    FP ParryProficiency;
    FP EnergyGainOnBlockModifier;
    FP EnergyGainModifier;
    FP Special1Energy;
    FP Special2Energy;
    FP Special3Energy;
    int32_t NumSpecials = 0;
    FP MaxGauge;
    FP ChargeUpMaxTime;
    OBJECT_FIELDS(CharacterStats, AssetObject, Health, MaxEnergy, HealthRegenModifier, Damage,
                  BlockProficiency, ParryProficiency, EnergyGainOnBlockModifier, EnergyGainModifier,
                  Special1Energy, Special2Energy, Special3Energy, NumSpecials, MaxGauge,
                  ChargeUpMaxTime)

    /// Returns the energy that a special costing one, two or three energy bars needs.
    FP GetSpecialEnergy(int32_t costInBars) const {
        return costInBars == 3 ? Special3Energy : costInBars == 2 ? Special2Energy : Special1Energy;
    }
};

/// A special attack that a fighter can equip.
class SpecialAttack : public SimString {
public:
    AssetRef<AnimString> Intro;
    AssetRef<AnimString> Attack;
    AssetRef<SimString> Unified;  // a timeline that covers both the intro and the attack
    std::vector<AssetRef<TrovGraph>> Scripts;
    std::vector<AssetRef<Tag>> Tags;
    int32_t TotalHits = 0;
    int32_t CostInBars = 0;
    SpecialAttackRangeType RangeType{};
    OBJECT_FIELDS(SpecialAttack, SimString, Intro, Attack, Unified, Scripts, Tags, TotalHits,
                  CostInBars, RangeType)
};

}  // namespace simulation
