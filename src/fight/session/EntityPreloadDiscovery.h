#pragma once

#include <map>

#include "fight/core/Frames.h"

namespace fight::EntityPreloadDiscovery {

/// Returns the views of everything that a fighter's attacks and scripts can spawn, and how many
/// instances of each can exist at the same time. Basic attacks follow each other quickly, so their
/// instances are added up. Of all other attacks and scripts, the one with the most instances
/// counts.
std::map<simulation::AssetGuid, int> Discover(const simulation::Frame& f, EntityRef fighter);

}  // namespace fight::EntityPreloadDiscovery
