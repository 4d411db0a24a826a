#pragma once

#include <optional>
#include <vector>

#include "modes/relay/FerroxManager.h"

namespace modes::DuelRegions {

/// The first of the nearest ones that were measured.
std::optional<Region> NearestMeasuredRegion(const std::vector<Region>& regions);

}  // namespace modes::DuelRegions
