#pragma once

#include "ui/core/strings/Text.h"

namespace ui {

/// What widgets say by themselves.
namespace WidgetStrings {
inline constexpr Text Loading{"ID_COMMON_WIDGETS_BASE_LOADING"};
inline constexpr Text TaskComplete{"ID_COMMON_WIDGETS_BASE_TASK_COMPLETE"};
}  // namespace WidgetStrings

}  // namespace ui
