#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/FP.h"
#include "heroes/schemas/HeroStats.h"

namespace heroes {

/// The rating to which a stat contributes in the power index.
using MainStatType = StatRating;

/// A hero's stats in the order in which they are always listed: the ratings, then `HERO_STATS`.
enum class CharacterStatId : uint8_t {
    Might,
    Resilience,
    Agility,
    Tactics,
#define HERO_STAT_ID(id, property, kind, rating) property,
    HERO_STATS(HERO_STAT_ID)
#undef HERO_STAT_ID
};

inline constexpr size_t MainStatCount = 4;
inline constexpr size_t CharacterStatCount = static_cast<size_t>(CharacterStatId::AssistDamage) + 1;

/// The names of a stat in maps and in the config.
struct StatFields {
    std::string Id;          ///< "criticalDamage"
    std::string Base;        ///< "criticalDamageBase"
    std::string Bonus;       ///< "criticalDamageBonus"
    std::string Total;       ///< "criticalDamageTotal"
    std::string StatTypeId;  ///< "critical_damage"
    StatKind Kind = StatKind::Amount;
};

/// One value for each stat, indexed by its id.
template <class T>
struct PerStat : std::array<T, CharacterStatCount> {
    using std::array<T, CharacterStatCount>::operator[];
    constexpr T& operator[](CharacterStatId stat) { return (*this)[static_cast<size_t>(stat)]; }
    constexpr const T& operator[](CharacterStatId stat) const {
        return (*this)[static_cast<size_t>(stat)];
    }
};

namespace CharacterConstants {

const PerStat<StatFields>& Stats();
/// The metadata of tag categories whose tags name an action.
inline constexpr std::string_view ActionCategoryMetadata = "action";

}  // namespace CharacterConstants

using StatTotals = PerStat<base::FP>;

/// The parts of a stat. `Base` comes from the hero and its gears, `Bonus` from buffs. The totals of
/// the ratings are calculated by the power index.
struct StatValue {
    base::FP Base, Bonus, Total;
};

struct StatMap : PerStat<StatValue> {
    /// What gears add to stats that aren't listed above, by ids such as "criticalDamage".
    std::vector<std::pair<std::string, base::FP>> Others;

    StatTotals Totals() const;
};

/// Converts a total to the value used by screens and fights: percentages keep their fraction,
/// amounts are rounded to the nearest whole number.
float AsShown(CharacterStatId stat, base::FP total);

}  // namespace heroes
