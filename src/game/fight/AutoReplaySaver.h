#pragma once

#include <memory>
#include <string>

#include "base/Task.h"

namespace simulation {
class Session;
}

namespace game {

struct TrovReplayFile;

/// Creates replay files of fights. Main thread only.
namespace AutoReplaySaver {

/// Returns a replay of the fight up to now, or null if the fight isn't recorded.
std::shared_ptr<const TrovReplayFile> GenerateTrovReplayFile(const simulation::Session& fight);

/// Returns a replay of the running fight as JSON, which is written on a worker thread. Returns an
/// empty string if there is no fight, or after an error, which is logged.
base::Task<std::string> Save();

}  // namespace AutoReplaySaver
}  // namespace game
