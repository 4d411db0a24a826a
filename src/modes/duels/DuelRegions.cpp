/*
 * Picks the smallest positive ping; zero or less counts as unmeasured, and without a measured
 * region the result is empty.
 */
#include "modes/duels/DuelRegions.h"

namespace modes {

std::optional<Region> DuelRegions::NearestMeasuredRegion(const std::vector<Region>& regions) {
    std::optional<Region> nearest;
    for (const Region& each : regions) {
        if (each.Ping > 0 && (!nearest || each.Ping < nearest->Ping)) nearest = each;
    }
    return nearest;
}

}  // namespace modes
