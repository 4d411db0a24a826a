#pragma once

#include <string>

#include "base/Task.h"

namespace devtools {

/// Logs in the game's client without asking the user anything. Doesn't retry: the first error is
/// thrown.
base::Task<> LogInOnce(std::string authenticator);

}  // namespace devtools
