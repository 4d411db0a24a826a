/*
 * Condenses a hero's stats into four ratings and, from those, into offense, defense and one total.
 * A table holds one formula per hero stat; `Calculate` runs them all against the same inputs and
 * adds each result to the rating that the stat belongs to. It then mixes in damage, health and the
 * ratings' base values, writes the ratings back into the stats and splits them between offense and
 * defense. The arithmetic is fixed-point throughout, so the order of operations is part of the
 * result.
 */
#include "heroes/roster/PowerIndex.h"

#include <span>

#include "platform/assets/Fixed.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"

namespace heroes {

using base::FP;
using base::operator""_fp;
using Stat = CharacterStatId;
using trov::assets::characters::common::AttenuationValues;
using trov::assets::characters::common::PowerIndexProfile;
using trov::assets::characters::common::StatProfile2;
using zek::assets::fixedpoint::common::ToFP;

namespace {

/// The inputs of the contributions. `SP` is the hero's own profile, `PP` the one shared by all
/// heroes.
struct Inputs {
    // A reference to the map that `Calculate` later writes to, so formulas see the totals as they
    // are when called.
    const StatMap& Stats;
    const AttenuationValues& SP;
    const AttenuationValues& PP;
    // Converts amounts based on health to the scale of damage. At 0.1, 1000 health counts as 100.
    FP DamageHealthRatio;

    FP operator()(Stat stat) const { return Stats[stat].Total; }
    /// Returns a percentage as a fraction.
    FP Share(Stat stat) const { return FP::FromRaw(Stats[stat].Total.Raw() / 100); }
    /// Returns the fraction of a hit that a defense or a penetration takes away.
    FP Scaled(FP value) const { return value / (value + ToFP(PP.defense_scaling_coefficient())); }
    // The health that this defense preserves, weighted by how prevalent the matching kind of
    // attack is. Half of 1000 health at a prevalence of 0.2 is 100, before the ratio is applied.
    FP Defense(Stat stat, const zek::assets::fixedpoint::common::Fixed& prevalence) const {
        return ((Scaled((*this)(stat)) * ToFP(prevalence)) * (*this)(Stat::Health)) *
               DamageHealthRatio;
    }
    // Needs both glancing stats: if either is 0, so is the product. Two rows of the table use it,
    // and each adds the full amount.
    FP Glancing() const {
        return ((Share(Stat::GlancingRate) * Scaled((*this)(Stat::GlancingDefense))) *
                (*this)(Stat::Health)) *
               DamageHealthRatio;
    }
    /// Returns the contribution of a kind of damage that is increased by a percentage.
    FP Raised(Stat percent, Stat damage,
              const zek::assets::fixedpoint::common::Fixed& prevalence) const {
        // `all` would cancel out in exact arithmetic, but dividing by it affects the rounding and
        // makes the result zero for a hero without damage. With 20%, 50 damage and a prevalence of
        // 0.5, the result is 1.2 * 50 * 0.5 = 30.
        const FP all = (*this)(Stat::Damage);
        return ((((Share(percent) + 1) * (*this)(damage)) / all) * ToFP(prevalence)) * all;
    }
    FP EnergyRate(Stat rate, const AttenuationValues& profile) const {
        // Only the gain over the normal special attack share counts, so a rate of 0 contributes
        // nothing. At 20% and a share of 0.5, the gain is 0.6 - 0.5 = 0.1.
        const FP special = ToFP(profile.special_attack_contribution());
        return ((((Share(rate) + 1) * special) - special) *
                ToFP(profile.true_utility_of_energy())) *
               (*this)(Stat::Damage);
    }
    /// Returns the share of `part` in the contribution that both critical stats make together.
    FP Critical(Stat part) const {
        // Splits the joint effect in proportion to the two stats. A rate of 0.2 and a damage of
        // 0.6 make 0.12 together; the rate gets 0.2 / 0.8 of that, 0.03, and the damage the
        // remaining 0.09. If both are 0, the division by zero makes the contribution zero.
        const FP damage = Share(Stat::CriticalDamage), rate = Share(Stat::CriticalRate);
        return ((damage * rate) * (Share(part) / (damage + rate))) * (*this)(Stat::Damage);
    }
};

using Contribution = FP (*)(const Inputs&);

// Each product is rounded separately, so the parentheses affect the result. Dividing by zero yields
// zero, which makes the whole contribution zero.
#define TIMES(stat, field) [](const Inputs& in) { return in(Stat::stat)*ToFP(in.field()); }
#define DEFENSE(stat, field) [](const Inputs& in) { return in.Defense(Stat::stat, in.PP.field()); }

/// What each stat in `HERO_STATS` contributes to its rating, in the same order.
constexpr Contribution contributions[] = {
    [](const Inputs& in) { return in(Stat::Damage); },
    [](const Inputs& in) { return in.Critical(Stat::CriticalRate); },
    [](const Inputs& in) { return in(Stat::Damage)*in.Share(Stat::PercentDamage); },
    TIMES(PhysicalDamage, SP.physical_prevalence),
    [](const Inputs& in) {
        // Covers the flat damage as well as the percentage, so the flat amount counts here in
        // addition to its own row.
        return in.Raised(Stat::PercentPhysicalDamage, Stat::PhysicalDamage,
                         in.SP.physical_prevalence());
    },
    TIMES(BluntDamage, SP.blunt_prevalence),
    TIMES(SlashingDamage, SP.slashing_prevalence),
    TIMES(PiercingDamage, SP.piercing_prevalence),
    TIMES(ElementalDamage, SP.elemental_prevalence),
    [](const Inputs& in) {
        return in.Raised(Stat::PercentElementalDamage, Stat::ElementalDamage,
                         in.SP.elemental_prevalence());
    },
    TIMES(HeatDamage, SP.heat_prevalence),
    TIMES(ShockDamage, SP.shock_prevalence),
    TIMES(PoisonDamage, SP.poison_prevalence),
    TIMES(MagicDamage, SP.magic_prevalence),
    TIMES(LightAttackDamage, SP.light_attack_contribution),
    TIMES(AerialAttackDamage, SP.aerial_attack_contribution),
    TIMES(MediumAttackDamage, SP.medium_attack_contribution),
    TIMES(HeavyDamage, SP.heavy_attack_contribution),
    TIMES(Special1Damage, SP.special_attack_contribution),
    TIMES(Special2Damage, SP.special_attack_contribution),
    TIMES(TagInDamage, SP.tag_in_attack_contribution),
    TIMES(ProjectileDamage, SP.projectile_damage_contribution),
    [](const Inputs& in) { return in(Stat::Damage)*in.Scaled(in(Stat::Penetration)); },
    [](const Inputs& in) {
        return (in.Scaled(in(Stat::BlockPenetration)) * ToFP(in.SP.reaction_efficacy())) *
               in(Stat::Damage);
    },

    [](const Inputs& in) { return in(Stat::Health)*in.DamageHealthRatio; },
    [](const Inputs& in) {
        return (in(Stat::Health)*in.Scaled(in(Stat::Defense))) * in.DamageHealthRatio;
    },
    [](const Inputs& in) {
        return (in(Stat::Health)*in.Share(Stat::PercentHealth)) * in.DamageHealthRatio;
    },
    [](const Inputs& in) {
        // The percentage raises the defense before scaling, so its effect flattens out too. 200
        // defense with 50% becomes 300, which at a coefficient of 100 takes away 0.75 of a hit.
        const FP raised = (in.Share(Stat::PercentDefense) + 1) * in(Stat::Defense);
        return (in(Stat::Health)*in.Scaled(raised)) * in.DamageHealthRatio;
    },
    DEFENSE(BlockDefense, reaction_efficacy),
    [](const Inputs& in) {
        return ((in.Scaled(in.Share(Stat::CriticalDefense)) * ToFP(in.PP.crit_prevalence())) *
                in(Stat::Health)) *
               in.DamageHealthRatio;
    },
    DEFENSE(PhysicalDefense, physical_prevalence),
    DEFENSE(BluntDefense, blunt_prevalence),
    DEFENSE(SlashingDefense, slashing_prevalence),
    DEFENSE(PiercingDefense, piercing_prevalence),
    DEFENSE(ElementalDefense, elemental_prevalence),
    DEFENSE(HeatDefense, heat_prevalence),
    DEFENSE(ShockDefense, shock_prevalence),
    DEFENSE(PoisonDefense, poison_prevalence),
    DEFENSE(MagicDefense, magic_prevalence),
    [](const Inputs& in) { return in.Glancing(); },
    DEFENSE(ParryDefense, parry_prevalence),

    [](const Inputs& in) { return in.Critical(Stat::CriticalDamage); },
    [](const Inputs& in) {
        return ((in(Stat::StatusDamage) + in(Stat::Damage)) *
                (in.Share(Stat::OffensiveTriggerRate) * ToFP(in.SP.true_utility_of_triggers()))) /
               in(Stat::Damage);
    },
    [](const Inputs& in) {
        // A product of both stats: without any buff duration, the trigger rate contributes
        // nothing.
        return ((in.Share(Stat::DefensiveTriggerRate) * ToFP(in.SP.true_utility_of_triggers())) *
                in(Stat::Health)) *
               in.Share(Stat::BuffDuration);
    },
    [](const Inputs& in) {
        const FP hit = 1 - in.Share(Stat::DodgeWindow);
        // A window of 100% needs its own exit: as 1 / 0 yields zero here, the formula below would
        // turn negative. At 50%, `hit` is 0.5 and the factor is 1 / 0.5 - 1 = 1.
        if (hit == 0) return FP();
        return (((1 / hit) - 1) * ToFP(in.SP.reaction_efficacy())) * in(Stat::Health);
    },
    [](const Inputs& in) {
        // Because of the added 1, a hero with a window of 0 still gets the basic utility times
        // health.
        return ((in.Share(Stat::ParryWindow) + 1) * ToFP(in.SP.true_utility_of_parry())) *
               in(Stat::Health);
    },
    [](const Inputs& in) {
        return ((in.Share(Stat::ThrowWindow) + 1) * ToFP(in.SP.true_utility_of_throw())) *
               in(Stat::Damage);
    },
    [](const Inputs& in) { return in.Glancing(); },
    [](const Inputs& in) {
        const FP attacks = (in(Stat::LightAttackDamage)*ToFP(in.SP.light_attack_contribution())) +
                           (in(Stat::AerialAttackDamage)*ToFP(in.SP.aerial_attack_contribution())) +
                           (in(Stat::MediumAttackDamage)*ToFP(in.SP.medium_attack_contribution()));
        // Adds the average of the three weighted attacks to the damage. If they sum to 180 and the
        // damage is 100, that is 60 + 100 = 160, and a rate of 10% contributes 16.
        return (FP::FromRaw(attacks.Raw() / 3) + in(Stat::Damage)) * in.Share(Stat::DoubleHitRate);
    },
    [](const Inputs& in) {
        return (in.Share(Stat::DebuffRecovery) * ToFP(in.PP.status_damage_contribution())) *
               in(Stat::Health);
    },

    [](const Inputs& in) { return in.EnergyRate(Stat::EnergyRateOff, in.SP); },
    [](const Inputs& in) {
        return (in.Share(Stat::BuffDuration) * ToFP(in.SP.status_damage_contribution())) *
               in(Stat::Health);
    },
    [](const Inputs& in) {
        return (in.Share(Stat::DebuffDuration) * ToFP(in.SP.status_damage_contribution())) *
               in(Stat::StatusDamage);
    },
    [](const Inputs& in) {
        return (in.Share(Stat::BuffReduction) * ToFP(in.PP.status_damage_contribution())) *
               in(Stat::Health);
    },
    [](const Inputs& in) {
        // Dividing by the damage and multiplying by it again leaves status damage plus damage,
        // times the weight, apart from rounding. A hero with no damage gets zero, whatever its
        // status damage.
        const FP all = in(Stat::Damage);
        return (((all + in(Stat::StatusDamage)) / all) * ToFP(in.SP.status_damage_contribution())) *
               all;
    },
    [](const Inputs& in) {
        return ((in.Share(Stat::TagTeamCooldown) + 1) * ToFP(in.SP.true_utility_of_tag_in())) *
               in(Stat::Damage);
    },
    [](const Inputs& in) { return in.EnergyRate(Stat::EnergyRateDef, in.PP); },
    [](const Inputs& in) {
        return in.Share(Stat::AssistDamage) * ToFP(in.PP.assist_damage_prevalence());
    },
};
// Catches a missing or surplus formula, but not two that are swapped. Whoever reorders
// `HERO_STATS` has to reorder the table alike.
static_assert(std::size(contributions) == CharacterStatCount - MainStatCount);

#undef TIMES
#undef DEFENSE

/// How much each rating counts towards offense and defense.
constexpr struct {
    // Each pair adds up to 1, so a rating is divided between the two sides and not counted twice.
    FP Offense, Defense;
} weightings[MainStatCount] = {{1, 0}, {0, 1}, {0.4_fp, 0.6_fp}, {0.6_fp, 0.4_fp}};

}  // namespace

// The totals of the hero stats must be final before the call, since every formula reads them.
// `stats` is also an output: the four ratings in it are updated. A rating's `Total` is replaced
// but its `Bonus` is added to, so a second call on the same map would raise the bonus again.
PowerIndex PowerIndex::Calculate(const PowerIndexProfile& powerIndexProfile,
                                 const StatProfile2& statProfile, StatMap& stats,
                                 const Multipliers& mainStatMultipliers) {
    const Inputs in{stats, statProfile.attenuation_values(), powerIndexProfile.attenuation_values(),
                    ToFP(powerIndexProfile.damage_health_ratio())};
    std::array<FP, MainStatCount> ratings;
    const std::span<const HeroStat> heroStats = HeroStats();
    for (size_t i = 0; i < heroStats.size(); ++i) {
        // The same index selects the stat and its formula, which is why both lists need the same
        // order.
        ratings[static_cast<size_t>(heroStats[i].Rating)] += contributions[i](in);
    }
    const FP damage = in(Stat::Damage), health = in(Stat::Health)*in.DamageHealthRatio;
    PowerIndex index;
    for (size_t i = 0; i < MainStatCount; ++i) {
        const auto& [offense, defense] = weightings[i];
        // The main stats come first in the map, in the order of `weightings`, so `i` fits both.
        StatValue& rating = stats[i];
        // Example for agility, weighted 0.4 and 0.6: with damage 100, converted health 200, base
        // 50 and a multiplier of 1, this adds 150 * 0.4 + 250 * 0.6 = 210. The multiplier doesn't
        // affect the contributions that were summed before.
        ratings[i] += (((damage + rating.Base) * offense) * mainStatMultipliers[i]) +
                      (((rating.Base + health) * defense) * mainStatMultipliers[i]);
        rating.Bonus += ratings[i];
        rating.Total = ratings[i];
        // A rating of 210 with those weights gives 84 to offense and 126 to defense.
        index.Offense += ratings[i] * offense;
        index.Defense += ratings[i] * defense;
    }
    index.Might = ratings[0];
    index.Resilience = ratings[1];
    index.Agility = ratings[2];
    index.Tactics = ratings[3];
    const FP compression = ToFP(powerIndexProfile.ui_compression());
    // Both sides multiply, so a hero with no offense or no defense has a total of 0. With offense
    // 2000, defense 1500 and a compression of 1000, the total is 1500 * 2 = 3000.
    index.Total = index.Defense * (index.Offense / compression);
    return index;
}

}  // namespace heroes
