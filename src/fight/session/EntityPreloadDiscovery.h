#pragma once

#include <map>

#include "fight/core/Frames.h"

namespace fight::EntityPreloadDiscovery {

/// The views of what a fighter's attacks and scripts put on the field, and how many of each there
/// may be at a time: all of a chain of light blows, but only one special attack's.
std::map<simulation::AssetGuid, int> Discover(const simulation::Frame& f, EntityRef fighter);

}  // namespace fight::EntityPreloadDiscovery
