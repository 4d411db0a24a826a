#pragma once

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// How long a bar's fill is, in units: even the least bit can be seen.
struct BarLength {
    float Min, Max;

    float Of(float share) const { return Min + std::clamp(share, 0.f, 1.f) * (Max - Min); }
    /// Where the fill is a `TrovShape`, it shows that much of its gradient.
    void Apply(toolkit::Element& fill, float length) const;
};

/// The health of the hero in play, in percent. What he has just lost trails behind for a moment,
/// and what he can win back stands behind his health in white.
class HealthMeter final : public VisualElementWithSubscriptions {
public:
    /// Without signs of damage where another hero has been tagged in. What is no number is ignored.
    void SetHealth(float percent, bool skipAnim = false, bool hasTagged = false);
    void SetWhiteHealth(float percent);
    float GetHealth() const { return _health; }
    /// "right" mirrors it, but for its text.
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

/// A side's energy. It isn't seen until it is shown.
class EnergyMeter final : public VisualElementWithSubscriptions {
public:
    bool IsEnemy = false;  ///< shorter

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
