#pragma once

#include <functional>

#include "toolkit/core/Element.h"
#include "ui/foundation/tween/Animation.h"

/// What the HUD's elements take from `hud.css`, and how their pictures change in a fight.
namespace ui::HudLook {

/// Makes its materials known. "hud-portrait" takes colours away (`_Saturation`), dyes (`_Tint`) and
/// reddens from below (`_GradientOverlayOpacity`). "status-badge" fills a round of `_Size` units
/// with `_FillColor`, as far as `_Progress` says, on `_BackgroundColor`.
void Register();

// Elements share their materials: the first value that differs gives the element one of its own.
// Without a material nothing happens.
void SetFloat(toolkit::Element& element, const char* property, float value);
void SetColor(toolkit::Element& element, const char* property, toolkit::Color value);

/// Lets an element beat, in place, for as long as something is ready. `beat` is kept for that.
void SetPulsing(toolkit::Element& element, Animation& beat, bool pulsing);

/// A property like "0.35s".
float GetSeconds(const toolkit::Element& element, const char* property, float otherwise);

}  // namespace ui::HudLook
