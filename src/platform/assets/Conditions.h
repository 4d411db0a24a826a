#pragma once

#include "zek/assets/conditions/common/conditions.fwd.h"

namespace zek::assets::conditions::common {

/// Whether the quantity that the watch names is on the watch's side of its threshold. Config data
/// may change when the answer does.
bool EvaluateWatch(const Watch& watch, float quantity);

}  // namespace zek::assets::conditions::common
