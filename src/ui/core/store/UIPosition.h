#pragma once

#include <cstdint>

#include "base/Fields.h"

namespace ui {

/// A side of the screen or of an element.
enum class UIPosition : int32_t { Default, Top, Bottom, Left, Right };
ENUM_NAMES(UIPosition, Default, Top, Bottom, Left, Right)

}  // namespace ui
