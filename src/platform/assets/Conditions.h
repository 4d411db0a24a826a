#pragma once

#include "zek/assets/conditions/common/conditions.fwd.h"

namespace zek::assets::conditions::common {

/// Returns whether `quantity` is on the side of the threshold that the watch describes. If the
/// result changes, the config data may change, too.
bool EvaluateWatch(const Watch& watch, float quantity);

}  // namespace zek::assets::conditions::common
