/*
 * Defines the single list of hero stats from which names, kinds, ratings and message getters are
 * derived. `HERO_STATS` is expanded into a table of `HeroStat` entries, and code that handles all
 * stats loops over `HeroStats()` instead of naming each field. An entry's position matters as much
 * as its content: the stat calculation turns it into a `CharacterStatId`, and the tests compare it
 * with the field numbers of the messages. A stat that is added, removed or moved here therefore
 * needs the same change in those places.
 */
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "trov/assets/characters/common/characters_codegen.fwd.h"
#include "trov/services/characters/common/v1/characters_codegen.fwd.h"

/// All hero stats as X(id, property name, kind, rating), in the order of the fields of
/// `StatProfile2`, `StatBuff` and `Stats`. An `Amount` is a plain quantity; for a `Percent`, 100
/// means 100 percent.
#define HERO_STATS(X)                                                   \
    X(damage, Damage, Amount, Might)                                    \
    X(critical_damage, CriticalDamage, Percent, Might)                  \
    X(percent_damage, PercentDamage, Percent, Might)                    \
    X(physical_damage, PhysicalDamage, Amount, Might)                   \
    X(percent_physical_damage, PercentPhysicalDamage, Percent, Might)   \
    X(blunt_damage, BluntDamage, Amount, Might)                         \
    X(slashing_damage, SlashingDamage, Amount, Might)                   \
    X(piercing_damage, PiercingDamage, Amount, Might)                   \
    X(elemental_damage, ElementalDamage, Amount, Might)                 \
    X(percent_elemental_damage, PercentElementalDamage, Percent, Might) \
    X(heat_damage, HeatDamage, Amount, Might)                           \
    X(shock_damage, ShockDamage, Amount, Might)                         \
    X(poison_damage, PoisonDamage, Amount, Might)                       \
    X(magic_damage, MagicDamage, Amount, Might)                         \
    X(light_attack_damage, LightAttackDamage, Amount, Might)            \
    X(aerial_attack_damage, AerialAttackDamage, Amount, Might)          \
    X(medium_attack_damage, MediumAttackDamage, Amount, Might)          \
    X(heavy_damage, HeavyDamage, Amount, Might)                         \
    X(special_1_damage, Special1Damage, Amount, Might)                  \
    X(special_2_damage, Special2Damage, Amount, Might)                  \
    X(tag_in_damage, TagInDamage, Amount, Might)                        \
    X(projectile_damage, ProjectileDamage, Amount, Might)               \
    X(penetration, Penetration, Amount, Might)                          \
    X(block_penetration, BlockPenetration, Amount, Might)               \
    X(health, Health, Amount, Resilience)                               \
    X(defense, Defense, Amount, Resilience)                             \
    X(percent_health, PercentHealth, Percent, Resilience)               \
    X(percent_defense, PercentDefense, Percent, Resilience)             \
    X(block_defense, BlockDefense, Amount, Resilience)                  \
    X(critical_defense, CriticalDefense, Percent, Resilience)           \
    X(physical_defense, PhysicalDefense, Amount, Resilience)            \
    X(blunt_defense, BluntDefense, Amount, Resilience)                  \
    X(slashing_defense, SlashingDefense, Amount, Resilience)            \
    X(piercing_defense, PiercingDefense, Amount, Resilience)            \
    X(elemental_defense, ElementalDefense, Amount, Resilience)          \
    X(heat_defense, HeatDefense, Amount, Resilience)                    \
    X(shock_defense, ShockDefense, Amount, Resilience)                  \
    X(poison_defense, PoisonDefense, Amount, Resilience)                \
    X(magic_defense, MagicDefense, Amount, Resilience)                  \
    X(glancing_defense, GlancingDefense, Amount, Resilience)            \
    X(parry_defense, ParryDefense, Amount, Resilience)                  \
    X(critical_rate, CriticalRate, Percent, Agility)                    \
    X(offensive_trigger_rate, OffensiveTriggerRate, Percent, Agility)   \
    X(defensive_trigger_rate, DefensiveTriggerRate, Percent, Agility)   \
    X(dodge_window, DodgeWindow, Percent, Agility)                      \
    X(parry_window, ParryWindow, Percent, Agility)                      \
    X(throw_window, ThrowWindow, Percent, Agility)                      \
    X(glancing_rate, GlancingRate, Percent, Agility)                    \
    X(double_hit_rate, DoubleHitRate, Percent, Agility)                 \
    X(debuff_recovery, DebuffRecovery, Percent, Agility)                \
    X(energy_rate_off, EnergyRateOff, Percent, Tactics)                 \
    X(buff_duration, BuffDuration, Percent, Tactics)                    \
    X(debuff_duration, DebuffDuration, Percent, Tactics)                \
    X(buff_reduction, BuffReduction, Percent, Tactics)                  \
    X(status_damage, StatusDamage, Amount, Tactics)                     \
    X(tag_team_cooldown, TagTeamCooldown, Percent, Tactics)             \
    X(energy_rate_def, EnergyRateDef, Percent, Tactics)                 \
    X(assist_damage, AssistDamage, Percent, Tactics)

namespace heroes {

// Tells how a stat's number is to be read. As an `Amount`, 50 is simply 50; as a `Percent`, it is
// a half, so 50 `percent_damage` on a damage of 10 is worth 5. The kind also matters for display:
// amounts are shown as integers, while percentages keep their fraction, so 1.5 stays 1.5 for
// `critical_rate`.
enum class StatKind { Amount, Percent };
// The rating to which a stat is assigned; each stat in the list has exactly one. The order
// matters, because the values serve as places among a hero's stats, where the ratings come before
// all others, and the rating multipliers are listed in the same order.
enum class StatRating { Might, Resilience, Agility, Tactics };

/// A stat from the list above, with its getters in the messages that contain all stats.
struct HeroStat {
    // Both names are views of string literals generated from the list, so they own nothing and
    // stay valid when an entry is copied.
    std::string_view Id;        // "critical_damage": the field's name, and the id of its stat type
    std::string_view Property;  // "CriticalDamage"
    StatKind Kind;
    StatRating Rating;

    // A pointer to the getter in the hero's profile, called as `(profile.*stat.InProfile)()`. It
    // returns a reference into the message, which must outlive its use. If the field isn't set,
    // the reference leads to an empty default, so a stat without a curve needs no special case.
    const trov::assets::characters::common::Stat& (
        trov::assets::characters::common::StatProfile2::*InProfile)() const;
    // The same for a buff. An unset field has neither the additive nor the multiplicative type,
    // which is how the calculation recognizes stats that a buff leaves alone.
    const trov::assets::characters::common::StatBuffValue& (
        trov::assets::characters::common::StatBuff::*InBuff)() const;
    // The same for the stats that services exchange. These consist of a base and a bonus, which
    // `Total` adds up if both are present.
    const trov::services::characters::common::v1::Stat& (
        trov::services::characters::common::v1::Stats::*InStats)() const;

    /// The name by which the hero model and fights know the stat, such as "criticalDamage".
    std::string Key() const;
};

// Returns all stats in the order of the list, from a table shared by all callers. The entry at
// index `i` belongs to the `CharacterStatId` with the value `MainStatCount + i`, so
// `critical_damage`, at index 1, has the id `MainStatCount + 1`.
std::span<const HeroStat> HeroStats();
/// Returns null if there is no stat with that id.
const HeroStat* FindHeroStat(std::string_view id);

}  // namespace heroes
