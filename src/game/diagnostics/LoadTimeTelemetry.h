#pragma once

#include <map>
#include <string>

#include "base/UtcTime.h"

/// Tells the server how long the game's loads take, and on which build. Main thread.
namespace game::LoadTimeTelemetry {

/// Once per run: what all reports say about the build and the installation.
void CaptureBuildContext();

/// Sends nothing before there is a platform. An empty fight id means none.
void SendLoadTimeTelemetry(const std::string& loadType, base::Ticks loadTime,
                           const std::string& fightId = {},
                           const std::map<std::string, std::string>& metadata = {});

}  // namespace game::LoadTimeTelemetry
