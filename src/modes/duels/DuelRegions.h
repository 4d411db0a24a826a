#pragma once

#include <optional>
#include <vector>

#include "modes/relay/FerroxManager.h"

namespace modes::DuelRegions {

/// Returns the region with the shortest measured ping, or the first of several with the same ping.
std::optional<Region> NearestMeasuredRegion(const std::vector<Region>& regions);

}  // namespace modes::DuelRegions
