/*
 * Checks the calculation of stats and power from protobuf text to the final numbers. Parsed
 * profiles and buffs pass through `BuffEffects` and `CalculateStats`, and the results are compared
 * as raw fixed-point values, in which 65536 stands for 1, or as doubles. The first tests cover
 * levels, gears, buffs and rounding. The next ones cover the ratings, first for one whole hero and
 * then stat by stat against a hero who lacks the stat. The last one covers the rounding for
 * display.
 */
#include "heroes/roster/StatCalculation.h"

#include <gtest/gtest.h>

#include "platform/assets/Fixed.h"
#include "platform/testing/Parse.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"

namespace heroes {
namespace {

using base::FP;
using platform::Parse;
using trov::assets::characters::common::PowerIndexConfiguration;
using trov::assets::characters::common::PowerIndexProfile;
using trov::assets::characters::common::StatBuff;
using trov::assets::characters::common::StatProfile2;

/// Returns a stat in text format whose curve has the raw value `raw` at every level.
std::string Constant(const char* stat, int64_t raw) {
    // Only the constant term `e` is set, and the segment has no end, so the level has no
    // influence.
    return std::string(stat) +
           " {level_curve {segments {polynomial {e {value: " + std::to_string(raw) + "}}}}} ";
}

TEST(StatCalculation, BuffsAddToLevelAndGearStats) {
    // Health is linear, 100 per level through the term `d`, and its segment ends at level 11
    // (720896 / 65536). The end is exclusive: level 10 gives 1000, level 11 gives nothing. Defense
    // and penetration are the smallest positive and negative raw values, to expose rounding.
    const auto profile = Parse<StatProfile2>(
        "health {level_curve {segments {end {value: 720896} polynomial {d {value: 6553600}}}}}" +
        Constant("defense", 1) + Constant("penetration", -1));
    // `base` and `total` are raw values. With 1000 health from level 10 and 50 from a gear, the
    // base is 1050 * 65536 = 68812800. The multiplicative buff of 6554 / 65536, about 10 percent,
    // adds 1050 * 6554 = 6881700. A buff without a type changes nothing. Half of raw 1 is rounded
    // up to 1, while half of raw -1 is rounded up to 0, so products round halves upwards. Gears
    // that name the same stat twice add up, 5 + 3 = 8.
    const struct {
        const char* buff;
        int level;
        GearStats gear;
        CharacterStatId stat;
        int64_t base, total;
    } cases[] = {
        {"", 2, {}, CharacterStatId::Health, 200 << 16, 200 << 16},
        {"", 11, {{"health", 7}}, CharacterStatId::Health, 7 << 16, 7 << 16},  // beyond the curve
        {"health {type: STAT_BUFF_TYPE_ADDITIVE fixed_value {value: 1310720}}",
         10,
         {{"health", 50}},
         CharacterStatId::Health,
         68812800,
         68812800 + 1310720},
        {"health {type: STAT_BUFF_TYPE_MULTIPLICATIVE fixed_value {value: 6554}}",
         10,
         {{"health", 50}},
         CharacterStatId::Health,
         68812800,
         68812800 + 6881700},
        {"health {fixed_value {value: 9}}", 1, {}, CharacterStatId::Health, 100 << 16, 100 << 16},
        {"defense {type: STAT_BUFF_TYPE_MULTIPLICATIVE fixed_value {value: 32768}}",
         1,
         {},
         CharacterStatId::Defense,
         1,
         2},
        {"penetration {type: STAT_BUFF_TYPE_MULTIPLICATIVE fixed_value {value: 32768}}",
         1,
         {},
         CharacterStatId::Penetration,
         -1,
         -1},
        {"",
         1,
         {{"critical_damage", 5}, {"critical_damage", 3}},
         CharacterStatId::CriticalDamage,
         8 << 16,
         8 << 16},
    };
    for (const auto& [buff, level, gear, stat, base, total] : cases) {
        SCOPED_TRACE(buff);
        BuffEffects effects;
        effects.Add(Parse<StatBuff>(buff));
        const BuffEffects* const buffs[] = {&effects};
        const StatValue value =
            CalculateStats(level, profile, PowerIndexProfile(), gear, buffs).Stats[stat];
        EXPECT_EQ(value.Base.Raw(), base);
        EXPECT_EQ(value.Total.Raw(), total);

        // Applying the same buff twice doubles the bonus.
        const BuffEffects* const twice[] = {&effects, &effects};
        const StatValue more =
            CalculateStats(level, profile, PowerIndexProfile(), gear, twice).Stats[stat];
        // Each buff is rounded by itself: for defense, two halves of raw 1 give 1 + 1 = 2, not 1.
        EXPECT_EQ(more.Bonus.Raw(), 2 * value.Bonus.Raw());
    }
}

TEST(StatCalculation, GearsMayAddOtherStats) {
    // The empty profiles also show that missing curves and coefficients are accepted.
    const auto stats =
        CalculateStats(1, StatProfile2(), PowerIndexProfile(), {{"luck_2_day", 5}}, {}).Stats;
    ASSERT_EQ(stats.Others.size(), 1);
    EXPECT_EQ(stats.Others[0], std::make_pair(std::string("luck2Day"), FP(5)));
}

TEST(PowerIndex, WeightsRatingsForOffenseAndDefense) {
    const auto profile =
        Parse<StatProfile2>(Constant("damage", 10 << 16) + Constant("health", 5 << 16) +
                            "might_rating: 0.5 resilience_rating: 1 "
                            "agility_rating: 1 tactics_rating: 1");
    BuffEffects effects;
    // The first entry adds 0.5 to the might rating of 0.5, which makes the multiplier 1. The
    // second has no type and must be skipped.
    effects.Add(Parse<PowerIndexConfiguration>(
        "power_index_values {type: POWER_INDEX_TYPE_MIGHT fixed_value {value: 32768}}"
        "power_index_values {fixed_value {value: 65536}}"));
    const BuffEffects* const buffs[] = {&effects};
    const auto [stats, index] = CalculateStats(
        1, profile, Parse<PowerIndexProfile>("ui_compression {value: 65536}"), {}, buffs);
    EXPECT_EQ(index.Might.ToDouble(), 20);
    // The hero has 5 health, but the shared profile sets no `damage_health_ratio` here, and the
    // rating stays 0.
    EXPECT_EQ(index.Resilience, 0);
    EXPECT_EQ(index.Agility.ToDouble(), 3.99993896484375);
    EXPECT_EQ(index.Tactics.ToDouble(), 5.999908447265625);
    // The expected numbers agree with might plus 0.4 of agility plus 0.6 of tactics: 20 + 1.6 +
    // 3.6 = 25.2, less a small loss to fixed-point rounding.
    EXPECT_EQ(index.Offense.ToDouble(), 25.1998291015625);
    // Here the shares are swapped: 0 + 0.6 * 4 + 0.4 * 6 = 4.8.
    EXPECT_EQ(index.Defense.ToDouble(), 4.79986572265625);
    // Matches the product of offense and defense, 25.2 * 4.8 = 120.96, again up to rounding.
    EXPECT_EQ(index.Total.ToDouble(), 120.95579528808594);
    EXPECT_EQ(stats[CharacterStatId::Agility].Total, index.Agility);
    // The rating arrives as a bonus on an empty base, so bonus and total are equal.
    EXPECT_EQ(stats[CharacterStatId::Agility].Bonus, index.Agility);
}

/// Checks how much a single stat adds to its rating. The hero has 10 damage and 10 health. All
/// coefficients are 2 in the hero's profile and 3 in the shared one, and each unit of health is
/// worth 1 damage.
TEST(PowerIndex, EachStatContributesInItsOwnWay) {
    // The coefficients' names come from the message's descriptor, so a newly added field is set
    // too. Each % is a placeholder for its value.
    std::string attenuation;
    const auto* const fields = trov::assets::characters::common::AttenuationValues::descriptor();
    for (int i = 0; i < fields->field_count(); ++i) {
        attenuation += fields->field(i)->name() + " {value: %} ";
    }
    const auto coefficients = [&](int value) {
        std::string text = attenuation;
        // Ends because the inserted digits never contain another %.
        for (size_t at; (at = text.find('%')) != std::string::npos;) {
            text.replace(at, 1, std::to_string(value << 16));
        }
        return "attenuation_values {" + text + "} ";
    };
    // The shared coefficients differ from the hero's, so that taking one from the wrong profile
    // changes a result.
    const auto powerIndex =
        Parse<PowerIndexProfile>(coefficients(3) + "damage_health_ratio {value: 65536}");
    const auto rating = [&](const std::string& stat, double value, MainStatType type) {
        auto profile = Parse<StatProfile2>(
            coefficients(2) + Constant("damage", 10 << 16) + Constant("health", 10 << 16) +
            (stat.empty() ? "" : Constant(stat.c_str(), FP::FromDouble(value).Raw())));
        // The rating's enum value serves directly as its place among the stats, since the ratings
        // come first.
        return CalculateStats(1, profile, powerIndex, {}, {})
            .Stats[static_cast<size_t>(type)]
            .Total.ToDouble();
    };
    using enum StatRating;
    // Each case holds a stat, its value, the rating to look at and the expected increase. For
    // example, 50 percent more damage on a damage of 10 adds 5 to might, and 4 heat damage with
    // the hero's coefficient of 2 adds 8. The two cases of `dodge_window` show that more isn't
    // always better: 50 adds 20, but 100 adds nothing.
    const std::tuple<const char*, double, MainStatType, double> cases[] = {
        {"percent_damage", 50, Might, 5},
        {"heat_damage", 4, Might, 8},
        {"percent_physical_damage", 50, Might, 0},  // there is no physical damage
        {"penetration", 3, Might, 5},
        {"block_penetration", 3, Might, 10},
        // Counts by itself and in the contribution of percent_defense.
        {"defense", 3, Resilience, 10},
        {"percent_health", 50, Resilience, 5},
        {"block_defense", 3, Resilience, 15},
        {"critical_defense", 300, Resilience, 15},
        {"dodge_window", 50, Agility, 20},
        {"dodge_window", 100, Agility, 0},
        {"parry_window", 50, Agility, 10},
        {"double_hit_rate", 50, Agility, 5},
        {"debuff_recovery", 50, Agility, 15},
        {"energy_rate_off", 50, Tactics, 20},
        {"buff_duration", 50, Tactics, 10},
        {"buff_reduction", 50, Tactics, 15},
        {"status_damage", 5, Tactics, 10},
        {"tag_team_cooldown", 50, Tactics, 10},
        {"energy_rate_def", 50, Tactics, 45},
        {"assist_damage", 50, Tactics, 1.5},
    };
    for (const auto& [stat, value, type, expected] : cases) {
        // Subtracting the rating of the plain hero removes what damage and health contribute by
        // themselves. The tolerance absorbs fixed-point rounding.
        EXPECT_NEAR(rating(stat, value, type) - rating("", 0, type), expected, 0.001)
            << stat << " " << value;
    }
}

TEST(CharacterStats, AmountsAreDisplayedAsIntegers) {
    // Halves are rounded upwards for amounts: 163840 is 2.5 and becomes 3, -98304 is -1.5 and
    // becomes -1, and 32767 is just below 0.5 and becomes 0. Percentages keep their fraction, down
    // to the smallest step of 1 / 65536.
    const std::tuple<CharacterStatId, int64_t, float> cases[] = {
        {CharacterStatId::Might, 163840, 3},
        {CharacterStatId::Might, -98304, -1},
        {CharacterStatId::Health, 32767, 0},
        {CharacterStatId::CriticalRate, 98304, 1.5f},
        {CharacterStatId::AssistDamage, 1, 1.52587890625e-05f},
    };
    for (const auto& [stat, raw, shown] : cases) EXPECT_EQ(AsShown(stat, FP::FromRaw(raw)), shown);
}

}  // namespace
}  // namespace heroes
