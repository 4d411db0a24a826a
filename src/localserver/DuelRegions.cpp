/*
 * Compares regions by the worse of two players' pings and falls back step by step if they share no
 * measured region.
 */
#include "localserver/DuelRegions.h"

#include <algorithm>

namespace localserver::DuelRegions {

std::string PickRegion(const Pings& hostPings, const Pings& guestPings) {
    Pings worse;
    for (const auto& [region, ping] : hostPings) {
        const auto guest = guestPings.find(region);
        if (guest == guestPings.end() || ping <= 0 || guest->second <= 0) continue;
        worse[region] = std::max(ping, guest->second);
    }
    // The host's pings are tried only if no region was measured by both.
    for (const Pings* const pings : {&std::as_const(worse), &hostPings}) {
        if (std::string region = NearestRegion(*pings); !region.empty()) return region;
    }
    return DefaultRegion;
}

std::string NearestRegion(const Pings& pings) {
    const Pings::value_type* nearest = nullptr;
    for (const auto& each : pings) {
        // The strict comparison keeps the earlier name if pings are equal.
        if (each.second > 0 && (!nearest || each.second < nearest->second)) nearest = &each;
    }
    return nearest ? nearest->first : "";
}

}  // namespace localserver::DuelRegions
