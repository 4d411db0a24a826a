#pragma once

#include <string>

namespace game::LattixDesyncTelemetry {

/// Sends this device's state of a tick in which the devices have diverged. Does nothing if no
/// platform is connected.
void SendEvent(int tick, const std::string& frameDump, int actor);

}  // namespace game::LattixDesyncTelemetry
