#include "modes/duels/DuelRegions.h"

#include <algorithm>

namespace modes::DuelRegions {

std::string PickRegion(const Pings& hostPings, const Pings& guestPings) {
    Pings worse;
    for (const auto& [region, ping] : hostPings) {
        const auto guest = std::ranges::find(guestPings, region, &Pings::value_type::first);
        if (guest == guestPings.end() || ping <= 0 || guest->second <= 0) continue;
        worse.emplace_back(region, std::max(ping, guest->second));
    }
    for (const Pings* const pings : {&std::as_const(worse), &hostPings}) {
        if (std::string region = NearestRegion(*pings); !region.empty()) return region;
    }
    return DefaultRegion;
}

std::string NearestRegion(const Pings& pings) {
    const std::pair<std::string, int32_t>* nearest = nullptr;
    for (const auto& each : pings) {
        if (each.second > 0 && (!nearest || each.second < nearest->second)) nearest = &each;
    }
    return nearest ? nearest->first : "";
}

std::optional<Region> NearestMeasuredRegion(const std::vector<Region>& regions) {
    std::optional<Region> nearest;
    for (const Region& each : regions) {
        if (each.Ping > 0 && (!nearest || each.Ping < nearest->Ping)) nearest = each;
    }
    return nearest;
}

}  // namespace modes::DuelRegions
