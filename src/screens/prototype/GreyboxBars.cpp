/*
 * Writes values such as health, progress and cooldown into named parts of the prototype's bars and
 * badges. Bars are drawn by scaling a part between 0 and 1, with input outside the range clamped.
 * The health bar and the badge animate their changes, while the other setters take effect
 * directly.
 */
#include "screens/prototype/GreyboxBars.h"

#include <algorithm>
#include <cmath>

#include "base/CompositeFormat.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;
using toolkit::Label;

void GreyboxSlider::SetIcon(const std::string& iconClass) {
    ReplaceClass(Q("icon"), _iconClass, iconClass);
}

void GreyboxSlider::SetLabel(const std::string& text) { WriteText(*this, "label", text); }

void HealthBar::SetHealth(float percent, bool skipAnim) {
    _health = std::clamp(percent, 0.f, 100.f);
    // Rounded up, so 0.4 still reads "1%" and "0%" appears only when health is really 0.
    WriteText(*this, "health-text-outer",
              std::to_string(static_cast<int>(std::ceil(_health))) + "%");
    const auto change = _animHealth.Begin();
    if (Element* const fill = Q("health-bar-fill")) {
        change->Insert(0, MarbolenTween::ScaleX(*fill, _health / 100, 0.25f, Ease::InOutCirc));
    }
    if (Element* const lost = Q("provisional-damage-bar-mask")) {
        // Starts at 0.6, well after the fill has finished at 0.25, so the lost part stays visible
        // for a while.
        change->Insert(0.6f, MarbolenTween::ScaleX(*lost, _health / 100, 0.35f));
    }
    if (skipAnim) change->Complete();
}

void HealthBar::SetIsLeft(bool isLeft) {
    if (Element* const rail = Q("rail")) rail->SetTransformScale({isLeft ? -1.f : 1.f, 1, 1});
}

void ProgressBar::SetProgress(float progress) {
    if (Element* const fill = Q("fill")) {
        fill->SetTransformScale({std::clamp(progress, 0.f, 1.f), 1, 1});
    }
}

void ProgressBar::SetLabel(const std::string& text) { WriteText(*this, "progress-label", text); }

void GreyboxHeroPanelPortrait::Bind() {
    if (auto* const button = Q<toolkit::Button>("button")) {
        Subs.Add(button->OnClicked([this] {
            // The flags are read at the click, so a dead or cooling hero ignores it. The callback
            // is copied, so it may be replaced while it runs.
            const auto selected = OnHeroSelectedCallback;
            if (selected && !_isDead && !_isCoolingDown) selected();
        }));
    }
}

void GreyboxHeroPanelPortrait::SetHealth(float percent) {
    // Tested before clamping: -5 counts as dead and draws an empty bar.
    _isDead = percent <= 0;
    SetVisible(Q("dead-indicator"), _isDead);
    if (Element* const bar = Q("health-bar")) {
        bar->SetTransformScale({std::clamp(percent / 100, 0.f, 1.f), 1, 1});
    }
}

void GreyboxHeroPanelPortrait::SetCooldownTime(float seconds) {
    _isCoolingDown = seconds > 0;
    // 2.34 is shown as "2.3"; once the cooldown is over, the label is emptied.
    WriteText(*this, "cooldown-label",
              _isCoolingDown ? base::CompositeFormat("{0:0.0}", seconds) : std::string());
}

void GreyboxHeroPanelPortrait::SetActive(bool active) {
    EnableClass("hero-portrait-active", active);
    EnableClass("hero-portrait-bench", !active);
}

void ResourceBadge::Show() {
    _animShowHide.Begin()->Insert(0, MarbolenTween::Scale(*this, 1, 0.25f, Ease::OutBack));
}

void ResourceBadge::Hide() {
    _animShowHide.Begin()->Insert(0, MarbolenTween::Scale(*this, 0, 0.15f, Ease::InCirc));
}

}  // namespace ui
