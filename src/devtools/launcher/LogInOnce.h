#pragma once

#include <string>

#include "base/Task.h"

namespace devtools {

/// Logs the game's client in without asking anybody anything. What fails isn't tried again: the
/// error is the caller's.
base::Task<> LogInOnce(std::string authenticator);

}  // namespace devtools
