#pragma once

#include <cstdint>
#include <map>
#include <string>

/// Chooses the relay region for two players. Pings of 0 or less count as not measured. If pings are
/// equal, the first region by name is chosen.
namespace localserver::DuelRegions {

/// Used if no region was measured.
inline constexpr const char* DefaultRegion = "usw";

using Pings = std::map<std::string, int32_t>;  ///< in milliseconds, by region

/// Returns the region in which the larger of the two players' pings is smallest. If they have no
/// measured region in common, returns the host's nearest one or the default.
std::string PickRegion(const Pings& hostPings, const Pings& guestPings);
/// Returns the region with the smallest ping, or an empty string if none was measured.
std::string NearestRegion(const Pings& pings);

}  // namespace localserver::DuelRegions
