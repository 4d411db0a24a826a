#pragma once

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// The range of lengths for a bar's fill, in panel units. Even the smallest value stays visible.
/// Beside a notch, the bar may be shorter than `Max`, and its fill with it.
struct BarLength {
    float Min, Max;

    float Of(float share) const { return Min + std::clamp(share, 0.f, 1.f) * (Max - Min); }
    /// Sets the fill's length. A `TrovShape` also reveals the same share of its gradient.
    void Apply(toolkit::Element& fill, float length) const;
};

/// The health of the active hero in percent. Health that has just been lost shrinks after a delay,
/// and health that can be recovered is shown in white behind the bar.
class HealthMeter final : public VisualElementWithSubscriptions {
public:
    /// With `hasTagged`, the value belongs to another hero, and a lower one isn't shown as damage.
    /// Values that aren't finite are ignored.
    void SetHealth(float percent, bool skipAnim = false, bool hasTagged = false);
    void SetWhiteHealth(float percent);
    float GetHealth() const { return _health; }
    /// "right" mirrors the meter, except for its text.
    void SetSide(const std::string& side);

protected:
    void Bind() override;

private:
    void ShowWhiteHealth();

    float _health = 0, _whiteHealth = 0;
    Element *_fill = nullptr, *_lost = nullptr, *_white = nullptr, *_damage = nullptr;
    toolkit::Label* _value = nullptr;
    Animation _animHealthUpdate{*this}, _animDamage{*this};
};

/// The health of the hero on the bench, in percent.
class HealthMeterMini final : public VisualElementWithSubscriptions {
public:
    void SetHealth(float percent, bool skipAnim = false);

protected:
    void Bind() override;

private:
    float _health = 0;
    Element* _fill = nullptr;
    Animation _animHealthUpdate{*this};
};

/// A team's energy. Invisible until `Show` is called.
class EnergyMeter final : public VisualElementWithSubscriptions {
public:
    bool IsEnemy = false;  ///< the opponent's meter is shorter

    void SetEnergy(float current, float max);
    bool IsShowing() const { return _isShowing; }
    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide();

protected:
    void Bind() override;

private:
    Element* _fill = nullptr;
    float _share = -1;
    bool _isShowing = false;
    Animation _animShowHide{*this};
};

}  // namespace ui
