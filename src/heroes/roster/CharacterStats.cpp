/*
 * Holds the shared table of stat names and kinds, built on first use, and reads and converts
 * totals by the same stat order.
 */
#include "heroes/roster/CharacterStats.h"

#include <cmath>

namespace heroes {

const PerStat<StatFields>& CharacterConstants::Stats() {
    static const PerStat<StatFields> all = [] {
        PerStat<StatFields> stats;
        size_t next = 0;
        const auto add = [&](const std::string& id, std::string_view typeId, StatKind kind) {
            stats[next++] = {id,           id + "Base",         id + "Bonus",
                             id + "Total", std::string(typeId), kind};
        };
        // The ratings must come first and in the order of `CharacterStatId`, because `next`
        // becomes the index by which entries are looked up.
        for (const char* const rating : {"might", "resilience", "agility", "tactics"}) {
            add(rating, rating, StatKind::Amount);
        }
        for (const HeroStat& stat : HeroStats()) add(stat.Key(), stat.Id, stat.Kind);
        return stats;
    }();
    return all;
}

StatTotals StatMap::Totals() const {
    StatTotals totals;
    for (size_t i = 0; i < size(); ++i) totals[i] = (*this)[i].Total;
    return totals;
}

float AsShown(CharacterStatId stat, base::FP total) {
    const float value = total.ToFloat();
    const bool isAmount = CharacterConstants::Stats()[stat].Kind == StatKind::Amount;
    // Halves round up, not away from zero: 2.5 gives 3 and -2.5 gives -2.
    return isAmount ? std::floor(value + 0.5f) : value;
}

}  // namespace heroes
