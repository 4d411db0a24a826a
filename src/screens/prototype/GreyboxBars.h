#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// What a slider is for: "icon" and "label".
class GreyboxSlider final : public VisualElementWithSubscriptions {
public:
    /// A style class.
    void SetIcon(const std::string& iconClass);
    void SetLabel(const std::string& text);

private:
    std::string _iconClass;
};

/// Health in percent: "health-bar-fill", and "provisional-damage-bar-mask", which follows later.
class HealthBar final : public VisualElementWithSubscriptions {
public:
    float GetHealth() const { return _health; }
    void SetHealth(float percent, bool skipAnim = false);
    /// The left team's bar runs the other way.
    void SetIsLeft(bool isLeft);

private:
    float _health = 100;
    Animation _animHealth{*this};
};

/// How far something is, in "fill" and "progress-label".
class ProgressBar final : public VisualElementWithSubscriptions {
public:
    /// From 0 to 1.
    void SetProgress(float progress);
    void SetLabel(const std::string& text);
};

/// One of a team's heroes: "health-bar", "dead-indicator", "cooldown-label" and the button
/// "button".
class GreyboxHeroPanelPortrait final : public VisualElementWithSubscriptions {
public:
    std::function<void()> OnHeroSelectedCallback;

    /// In percent; without any the hero is dead.
    void SetHealth(float percent);
    /// In seconds. Meanwhile it can't be selected.
    void SetCooldownTime(float seconds);
    void SetActive(bool active);

protected:
    void Bind() override;

private:
    bool _isDead = false, _isCoolingDown = false;
};

/// A picture on a ground, which pops in and out.
class ResourceBadge final : public VisualElementWithSubscriptions {
public:
    void Show();
    void Hide();

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
