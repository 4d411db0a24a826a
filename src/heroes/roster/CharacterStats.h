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

/// The rating that a contribution to the power index counts for.
using MainStatType = StatRating;

/// A hero's stats in the order in which they are listed everywhere: the ratings, then `HERO_STATS`.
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

/// By what a stat is named: in maps, and in config.
struct StatFields {
    std::string Id;          ///< "criticalDamage"
    std::string Base;        ///< "criticalDamageBase"
    std::string Bonus;       ///< "criticalDamageBonus"
    std::string Total;       ///< "criticalDamageTotal"
    std::string StatTypeId;  ///< "critical_damage"
    StatKind Kind = StatKind::Amount;
};

/// One value for each stat, read by its id.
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
/// Marks the categories of tags that name an action.
inline constexpr std::string_view ActionCategoryMetadata = "action";

}  // namespace CharacterConstants

using StatTotals = PerStat<base::FP>;

/// What a stat is made of: the hero and its gear, then the buffs. The total of a rating is the
/// power index's.
struct StatValue {
    base::FP Base, Bonus, Total;
};

struct StatMap : PerStat<StatValue> {
    /// What gears give beyond the stats that there are, by ids like "criticalDamage".
    std::vector<std::pair<std::string, base::FP>> Others;

    StatTotals Totals() const;
};

/// As screens and fights read it: a percentage with its fraction, an amount as the nearest whole
/// number.
float AsShown(CharacterStatId stat, base::FP total);

}  // namespace heroes
