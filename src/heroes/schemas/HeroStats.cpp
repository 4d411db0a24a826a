/*
 * Expands the `HERO_STATS` list into one constant table, which pairs each stat's names, kind and
 * rating with its getters in three messages.
 */
#include "heroes/schemas/HeroStats.h"

#include <algorithm>
#include <cctype>

#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/services/characters/common/v1/characters_codegen.pb.h"

namespace heroes {

using trov::assets::characters::common::StatBuff;
using trov::assets::characters::common::StatProfile2;
using trov::services::characters::common::v1::Stats;

std::string HeroStat::Key() const {
    std::string key(Property);
    // Only the first letter changes: "Special1Damage" becomes "special1Damage".
    key[0] = static_cast<char>(std::tolower(key[0]));
    return key;
}

std::span<const HeroStat> HeroStats() {
#define HERO_STAT(id, Property, Kind, Rating)                                         \
    {#id,           #Property, StatKind::Kind, StatRating::Rating, &StatProfile2::id, \
     &StatBuff::id, &Stats::id},
    // Static storage keeps the returned span valid for the whole run.
    static constexpr HeroStat stats[] = {HERO_STATS(HERO_STAT)};
#undef HERO_STAT
    return stats;
}

const HeroStat* FindHeroStat(std::string_view id) {
    // The search is linear, and ids must match exactly, including case.
    const auto found = std::ranges::find(HeroStats(), id, &HeroStat::Id);
    return found == HeroStats().end() ? nullptr : &*found;
}

}  // namespace heroes
