/*
 * Names the texts of the widgets by their lookup keys, so that code refers to a constant instead
 * of repeating a key. The constants are `inline constexpr`, so the sources that include this
 * header share one object for each.
 */
#pragma once

#include "ui/core/strings/Text.h"

namespace ui {

/// Texts that belong to widgets themselves.
namespace WidgetStrings {
inline constexpr Text Achievement{"ID_COMMON_WIDGETS_BASE_ACHIEVEMENT"};
inline constexpr Text AchievementEmblem{"ID_COMMON_WIDGETS_BASE_ACHIEVEMENT_EMBLEM"};
inline constexpr Text Consumable{"ID_COMMON_WIDGETS_BASE_CONSUMABLE"};
inline constexpr Text ConsumableInfo{"ID_COMMON_WIDGETS_BASE_CONSUMABLE_INFO"};
inline constexpr Text Loading{"ID_COMMON_WIDGETS_BASE_LOADING"};
inline constexpr Text Owned{"ID_COMMON_WIDGETS_BASE_OWNED"};
inline constexpr Text RefillIn{"ID_COMMON_WIDGETS_BASE_REFILL_IN"};
inline constexpr Text Rune{"ID_COMMON_WIDGETS_BASE_RUNE"};
inline constexpr Text RuneInfo{"ID_COMMON_WIDGETS_BASE_RUNE_INFO"};
inline constexpr Text TaskComplete{"ID_COMMON_WIDGETS_BASE_TASK_COMPLETE"};
}  // namespace WidgetStrings

}  // namespace ui
