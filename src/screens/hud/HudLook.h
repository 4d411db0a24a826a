#pragma once

#include <functional>

#include "toolkit/core/Element.h"
#include "ui/foundation/tween/Animation.h"

/// Material effects, style properties and animations that the HUD's elements share.
namespace ui::HudLook {

/// Registers the material effects. "hud-portrait" desaturates the picture (`_Saturation`), tints it
/// (`_Tint`), and reddens it with a gradient from below (`_GradientOverlayOpacity`). "status-badge"
/// fills the share `_Progress` of a circle of `_Size` units with `_FillColor`, and the rest with
/// `_BackgroundColor`.
void Register();

// These set a value of the element's material. Elements share their materials, so a different value
// gives the element its own copy. They do nothing if the element has no material.
void SetFloat(toolkit::Element& element, const char* property, float value);
void SetColor(toolkit::Element& element, const char* property, toolkit::Color value);

/// Starts or stops a pulsing animation in place, for example while something is ready. `beat` must
/// not be used for anything else.
void SetPulsing(toolkit::Element& element, Animation& beat, bool pulsing);

/// Reads a style property such as "0.35s". Returns `otherwise` if there is no number.
float GetSeconds(const toolkit::Element& element, const char* property, float otherwise);

}  // namespace ui::HudLook
