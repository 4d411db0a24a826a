#pragma once

#include <memory>
#include <string>

#include "base/Task.h"

namespace simulation {
class Session;
}

namespace game {

struct TrovReplayFile;

/// Makes of a fight what it takes to see it again. Main thread.
namespace AutoReplaySaver {

/// The fight up to now; null for one that isn't recorded.
std::shared_ptr<const TrovReplayFile> GenerateTrovReplayFile(const simulation::Session& fight);

/// The running fight as JSON, which a worker writes. Empty where there is none, and after an error,
/// which is logged.
base::Task<std::string> Save();

}  // namespace AutoReplaySaver
}  // namespace game
