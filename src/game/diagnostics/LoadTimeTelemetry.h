#pragma once

#include <map>
#include <string>

#include "base/UtcTime.h"

/// Reports loading times to the server, together with details of the build. Main thread only.
namespace game::LoadTimeTelemetry {

/// Collects the details of the build and the installation for all reports. Call it once per run.
void CaptureBuildContext();

/// Sends a report. Does nothing if the platform isn't connected. `fightId` may be empty.
void SendLoadTimeTelemetry(const std::string& loadType, base::Ticks loadTime,
                           const std::string& fightId = {},
                           const std::map<std::string, std::string>& metadata = {});

}  // namespace game::LoadTimeTelemetry
