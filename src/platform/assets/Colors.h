#pragma once

#include <optional>

#include "engine/math/Math.h"
#include "zek/assets/utility/common/color.fwd.h"

namespace platform {

/// Converts a color from the config data. Without an alpha value, it is opaque. Returns nullopt for
/// null.
std::optional<engine::Color> ZekToColor(const zek::assets::utility::common::Color* color);

}  // namespace platform
