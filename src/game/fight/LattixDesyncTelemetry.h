#pragma once

#include <string>

namespace game::LattixDesyncTelemetry {

/// Tells the platform how a player's device saw a tick on which the devices disagree. Does nothing
/// without a platform.
void SendEvent(int tick, const std::string& frameDump, int actor);

}  // namespace game::LattixDesyncTelemetry
