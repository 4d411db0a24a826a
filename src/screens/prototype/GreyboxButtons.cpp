/*
 * Gives the prototype buttons their icons, labels and colours, and ties ability presses to the
 * charge level. SetFill stores the level that the press handler later checks.
 */
#include "screens/prototype/GreyboxButtons.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void GreyboxButton::SetIcon(const std::string& iconClass) {
    ReplaceClass(Q("icon"), _iconClass, iconClass);
}

void GreyboxButtonSolid::SetLabel(const std::string& text) { WriteText(*this, "label", text); }

void GreyboxButtonIcon::SetColors(toolkit::Color background, toolkit::Color icon) {
    if (Element* const part = Q("background")) part->InlineStyle().SetBackgroundColor(background);
    if (Element* const part = Q("icon")) part->InlineStyle().SetBackgroundTint(icon);
}

AbilityButton::AbilityButton() {
    ButtonCallback = [this] {
        // Checked at each press. A level of exactly 0.33 passes, unless a full charge is required.
        if (_level < (WillRestrictPressUntilFull ? 1 : 0.33f)) return;
        if (const auto pressed = OnAbilityButtonPressCallback) pressed();
    };
}

void AbilityButton::SetFill(float level, bool animate) {
    // Repeating the same level doesn't restart the running animation.
    if (level == std::exchange(_level, level)) return;
    const auto fill = _animFill.Begin();
    if (Element* const part = Q("fill")) {
        fill->Insert(0, MarbolenTween::ScaleY(*part, level, 0.5f));
    }
    // At full charge the content swells to 1.25 once the fill has ended at 0.5, then settles back
    // to 1.
    if (Element* const content = Q("content"); content && level >= 1) {
        fill->Insert(0.5f, MarbolenTween::Scale(*content, 1.25f, 0.15f, engine::Ease::InCirc));
        fill->Insert(0.65f, MarbolenTween::Scale(*content, 1, 0.45f, engine::Ease::OutBack));
    }
    if (!animate) fill->Complete();
}

}  // namespace ui
