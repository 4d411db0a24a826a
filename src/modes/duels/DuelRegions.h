#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "modes/relay/FerroxManager.h"

/// Chooses among the relay's regions by their pings in milliseconds. A ping of 0 or less wasn't
/// measured; of equal ones the first counts.
namespace modes::DuelRegions {

inline constexpr const char* DefaultRegion = "usw";

/// Names with their pings, in their order.
using Pings = std::vector<std::pair<std::string, int32_t>>;

/// The region that is best for whom it is worse. Without a common one the host's nearest, or the
/// default.
std::string PickRegion(const Pings& hostPings, const Pings& guestPings);
/// Empty if there is none.
std::string NearestRegion(const Pings& pings);
std::optional<Region> NearestMeasuredRegion(const std::vector<Region>& regions);

}  // namespace modes::DuelRegions
