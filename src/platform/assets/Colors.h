#pragma once

#include <optional>

#include "engine/math/Math.h"
#include "zek/assets/utility/common/color.fwd.h"

namespace platform {

/// A colour of config data as the engine has it: opaque unless it says how transparent it is. None
/// for null.
std::optional<engine::Color> ZekToColor(const zek::assets::utility::common::Color* color);

}  // namespace platform
