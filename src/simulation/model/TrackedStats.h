#pragma once

#include "simulation/model/AssetClasses.h"
#include "simulation/model/Enums.h"

/// The statistics that the simulation collects for each fighter, each team and the match.
namespace simulation {

/// Statistics about the attacks of one type. Each finished attack adds fractions to `Hit`, `Missed`
/// and `Blocked` that sum to 1.
struct AttackTypeData {
    int32_t Attempted{};
    FP Hit;
    FP Missed;
    FP Blocked;
    FP TotalDamage;
    FIELDS(AttackTypeData, Attempted, Hit, Missed, Blocked, TotalDamage)
};

/// Times are in seconds.
struct TrackedStats {
    int32_t TotalHits{};
    int32_t MaxHitStreak{};
    int32_t MaxCombo{};
    int32_t MaxBlockStreak{};
    FP DamageTaken;
    FP DamageDealt;
    FP TimeAlive;
    FP ActiveTime;
    FP TimeWithFullEnergy;
    FP TimeSpentBlocking;
    int32_t NumAttacksBlocked{};
    int32_t HeavyEscaped{};
    int32_t OffensiveTagIns{};
    int32_t NeutralTagIns{};
    int32_t ComboTags{};
    FP ComboTagTotalDamage;
    int32_t SuperTags{};
    int32_t Dodges{};
    int32_t Dashes{};
    AttackTypeData LightAttacks;
    AttackTypeData MediumAttacks;
    AttackTypeData HeavyAttacks;
    AttackTypeData AerialAttacks;
    AttackTypeData Specials;
    int32_t OneHitCombos{};
    int32_t TwoHitCombos{};
    int32_t ThreeHitCombos{};
    int32_t FourHitCombos{};
    int32_t FiveHitCombos{};
    int32_t GreatCombos{};
    int32_t FullAerialCombos{};
    FIELDS(TrackedStats, TotalHits, MaxHitStreak, MaxCombo, MaxBlockStreak, DamageTaken,
           DamageDealt, TimeAlive, ActiveTime, TimeWithFullEnergy, TimeSpentBlocking,
           NumAttacksBlocked, HeavyEscaped, OffensiveTagIns, NeutralTagIns, ComboTags,
           ComboTagTotalDamage, SuperTags, Dodges, Dashes, LightAttacks, MediumAttacks,
           HeavyAttacks, AerialAttacks, Specials, OneHitCombos, TwoHitCombos, ThreeHitCombos,
           FourHitCombos, FiveHitCombos, GreatCombos, FullAerialCombos)
};

/// An attack whose hit results are still being collected.
struct InProgressMoveStats {
    EntityRef Fighter;
    simulation::AttackType AttackType{};
    FP Hits;
    FP Misses;
    FP Blocked;
    FP Weight;
    int32_t HitResults{};
    int32_t MissResults{};
    int32_t BlockedResults{};
    FIELDS(InProgressMoveStats, Fighter, AttackType, Hits, Misses, Blocked, Weight, HitResults,
           MissResults, BlockedResults)
};

}  // namespace simulation
