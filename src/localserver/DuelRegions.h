#pragma once

#include <cstdint>
#include <map>
#include <string>

/// Chooses among the relay's regions, by their names, for two players. A ping of 0 or less wasn't
/// measured; of equal ones the first counts.
namespace localserver::DuelRegions {

/// Where nothing better is known.
inline constexpr const char* DefaultRegion = "usw";

using Pings = std::map<std::string, int32_t>;  ///< in milliseconds

/// The region that is best for whom it is worse. Without a common one the host's nearest, or the
/// default.
std::string PickRegion(const Pings& hostPings, const Pings& guestPings);
/// Empty if there is none.
std::string NearestRegion(const Pings& pings);

}  // namespace localserver::DuelRegions
