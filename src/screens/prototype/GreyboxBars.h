#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// The caption of a slider: an "icon" and a "label".
class GreyboxSlider final : public VisualElementWithSubscriptions {
public:
    /// `iconClass` is the style class that sets the icon.
    void SetIcon(const std::string& iconClass);
    void SetLabel(const std::string& text);

private:
    std::string _iconClass;
};

/// A health bar. "health-bar-fill" changes at once; "provisional-damage-bar-mask" follows a moment
/// later. Health is in percent.
class HealthBar final : public VisualElementWithSubscriptions {
public:
    float GetHealth() const { return _health; }
    void SetHealth(float percent, bool skipAnim = false);
    /// Mirrors the bar for the left team.
    void SetIsLeft(bool isLeft);

private:
    float _health = 100;
    Animation _animHealth{*this};
};

/// A progress bar with the parts "fill" and "progress-label".
class ProgressBar final : public VisualElementWithSubscriptions {
public:
    /// From 0 to 1.
    void SetProgress(float progress);
    void SetLabel(const std::string& text);
};

/// The portrait of a hero in the team panel, with the parts "health-bar", "dead-indicator",
/// "cooldown-label" and "button".
class GreyboxHeroPanelPortrait final : public VisualElementWithSubscriptions {
public:
    std::function<void()> OnHeroSelectedCallback;

    /// In percent. The hero is dead at 0.
    void SetHealth(float percent);
    /// Seconds until the hero can be selected again; 0 if that is possible now.
    void SetCooldownTime(float seconds);
    void SetActive(bool active);

protected:
    void Bind() override;

private:
    bool _isDead = false, _isCoolingDown = false;
};

/// An icon on a background that scales up when shown and down when hidden.
class ResourceBadge final : public VisualElementWithSubscriptions {
public:
    void Show();
    void Hide();

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
