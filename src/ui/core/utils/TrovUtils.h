#pragma once

#include <string>

#include "ui/foundation/tween/MarbolenTween.h"

/// Helpers that the widgets of many screens share.
namespace ui::TrovUtils {

/// These add tags for rich text. The color is inserted as it is.
std::string ColorizeText(const std::string& message, const std::string& hexColor);
std::string Highlight(const std::string& message);
/// Parses "RRGGBB" or "RRGGBBAA", with or without "#". Anything else is logged and gives black.
toolkit::Color HexToColor(std::string_view text);

/// Null is ignored.
void AddUsageHints(toolkit::Element* element, uint32_t usageHints);

using MarbolenTween::Rotation;
using MarbolenTween::Scale;
using MarbolenTween::ScaleFromTo;

// Unlike those of `MarbolenTween`, these don't write the other axis, so that it can be animated at
// the same time.
MarbolenTween::Tween TranslateX(toolkit::Element& element, float to = 0, float speed = 1,
                                engine::Ease ease = engine::Ease::OutCirc, float delay = 0,
                                MarbolenTween::Callback callback = {}, bool isPercentage = false);
MarbolenTween::Tween TranslateXFromTo(toolkit::Element& element, float from = 0, float to = 0,
                                      float speed = 1, engine::Ease ease = engine::Ease::OutCirc,
                                      float delay = 0, MarbolenTween::Callback callback = {},
                                      bool isPercentage = false);
MarbolenTween::Tween TranslateY(toolkit::Element& element, float to = 0, float speed = 1,
                                engine::Ease ease = engine::Ease::OutCirc, float delay = 0,
                                MarbolenTween::Callback callback = {}, bool isPercentage = false);
MarbolenTween::Tween TranslateYFromTo(toolkit::Element& element, float from = 0, float to = 0,
                                      float speed = 1, engine::Ease ease = engine::Ease::OutCirc,
                                      float delay = 0, MarbolenTween::Callback callback = {},
                                      bool isPercentage = false);

/// Shakes the element around the translation that it has at the time of the call.
MarbolenTween::Tween Shake(toolkit::Element& element, MarbolenTween::Callback callback = {},
                           float duration = 0.3f, engine::Vector3 strengths = {10, 10, 1},
                           int vibrato = 20, float randomness = 0, bool fade = true,
                           float delay = 0);

}  // namespace ui::TrovUtils
