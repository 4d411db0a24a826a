/*
 * Turns health and energy values into bar lengths and moves the fills to them. Each meter looks up
 * its elements in `Bind`, and a `BarLength` constant maps a share from 0 to 1 to a length, which
 * `Apply` writes as a percentage of the parent's width. The health meters remember their latest
 * value, so one that arrives before `Bind` is drawn once the elements exist. Health animations
 * start from the length on screen, so that a second hit continues from there. Energy jumps to its
 * new length, and only the meter as a whole is animated.
 */
#include "screens/hud/Meters.h"

#include <cmath>

#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovShape.h"

namespace ui {

using engine::Ease;
using toolkit::Length;

namespace {

constexpr BarLength Main{3, 265}, Mini{2, 47.5f}, HeroEnergy{3.5f, 174}, EnemyEnergy{3.5f, 59.5f};

/// Returns the fill's current length, from which it is animated, or `otherwise` before the first
/// layout.
float LengthOf(const toolkit::Element& fill, const BarLength& bar, float otherwise) {
    // Without a layout, 0 / 0 gives NaN, which falls back to `otherwise`, as does a fill without
    // any width.
    const float length = fill.Layout().width / fill.Parent()->Layout().width * bar.Max;
    return std::isfinite(length) && length > 0 ? length : otherwise;
}

// The tween keeps references to the fill and the bar, so both must outlive it. The callers pass
// the constants above, not temporaries.
MarbolenTween::Tween Stretch(toolkit::Element& fill, const BarLength& bar, float from, float to,
                             float seconds, Ease ease) {
    return MarbolenTween::FloatUpdate(from, to, seconds, ease, 0,
                                      [&fill, &bar](float length) { bar.Apply(fill, length); });
}

}  // namespace

void BarLength::Apply(toolkit::Element& fill, float length) const {
    // Half health on `Main` is 3 + 0.5 * 262 = 134 units, and thus a width of about 50.6%.
    fill.InlineStyle().SetWidth(Length::Percent(length / Max * 100));
    if (auto* const shape = dynamic_cast<TrovShape*>(&fill)) {
        shape->SetGradientRevealFraction(length / Max);
    }
}

void HealthMeter::Bind() {
    _fill = &MustQ(*this, "health-meter__fill-health");
    _lost = &MustQ(*this, "health-meter__fill-provisional");
    _white = &MustQ(*this, "health-meter__fill-provisional-white");
    _damage = &MustQ(*this, "health-meter__damage-indicator");
    _value = &MustQ<toolkit::Label>(*this, "health-meter__health-value");
    _damage->InlineStyle().SetOpacity(0);
    SetHealth(_health, true);
}

void HealthMeter::SetHealth(float percent, bool skipAnim, bool hasTagged) {
    if (!std::isfinite(percent)) return;
    // Negative health counts as 0. Health over 100 is kept for the text, while `Of` clamps the
    // bar.
    const float before = std::exchange(_health, std::max(percent, 0.f));
    if (!_fill) return;
    const auto anim = _animHealthUpdate.Begin();
    SetVisible(_fill, _health > 0);
    SetVisible(_lost, _health > 0 && !hasTagged);
    SetVisible(_damage, !hasTagged);
    const float target = Main.Of(_health / 100);
    if (_health > 0 && skipAnim) {
        Main.Apply(*_fill, target);
        Main.Apply(*_lost, target);
    } else if (_health > 0) {
        // A hit from 80 to 50 shrinks the fill from 212.6 to 134 units in 0.25 s. The lost part
        // starts at 0.6 s and reaches the same length at 0.95 s.
        const float start = LengthOf(*_fill, Main, Main.Of(before / 100));
        anim->Insert(0, Stretch(*_fill, Main, start, target, 0.25f, Ease::InOutCirc));
        const float lost = LengthOf(*_lost, Main, start);
        anim->Insert(0.6f, Stretch(*_lost, Main, lost, target, 0.35f, Ease::OutCirc));
    }
    if (hasTagged || _health == 0) _animDamage.End(true);
    if (_health > 0 && !skipAnim && _health < before && !hasTagged) {
        _animDamage.End(true);  // resets the position
        const auto signs = _animDamage.Begin();
        signs->Insert(0, TrovUtils::Shake(*this, {}, 0.15f, {1, 3, 0}, 20, 3));
        signs->Insert(0, MarbolenTween::FlickerInOut(*_damage));
    }
    // Rounding up shows 0.2 as 1%, so that a hero who can still fight isn't shown with 0%.
    _value->SetText(std::to_string(static_cast<int>(std::ceil(_health))) + "%");
    ShowWhiteHealth();
}

void HealthMeter::SetWhiteHealth(float percent) {
    if (!std::isfinite(percent)) return;
    _whiteHealth = std::max(percent, 0.f);
    if (_white) ShowWhiteHealth();
}

void HealthMeter::ShowWhiteHealth() {
    // A hero who is knocked out can't recover anything.
    const float share = _health > 0 ? std::min(_whiteHealth / 100, 1.f) : 0;
    // With 50% health and 20% to recover, this is 53 + 134 = 187 units. With 60% to recover it
    // would be 293, which is cut to 265 below.
    const float length = share > 0 ? Main.Max * share + Main.Of(_health / 100) : 0;
    Main.Apply(*_white, std::min(length, Main.Max));
}

void HealthMeter::SetSide(const std::string& side) {
    const float direction = side == "right" ? -1 : 1;
    SetTransformScale({direction, 1, 1});
    if (auto* const label = Q("health-meter__health-value")) {
        // Mirroring the label a second time cancels the mirroring of the whole meter, so the text
        // stays readable.
        label->SetTransformScale({direction, 1, 1});
    }
}

void HealthMeterMini::Bind() {
    _fill = &MustQ(*this, "health-meter-mini__fill-health-inactive");
    SetHealth(_health, true);
}

void HealthMeterMini::SetHealth(float percent, bool skipAnim) {
    if (!std::isfinite(percent)) return;
    const float before = std::exchange(_health, std::max(percent, 0.f));
    if (!_fill) return;
    const auto anim = _animHealthUpdate.Begin();
    SetVisible(_fill, _health > 0);
    const float target = Mini.Of(_health / 100);
    // At zero the fill is hidden, so without `skipAnim` it can keep its old length.
    if (skipAnim) {
        Mini.Apply(*_fill, target);
    } else if (_health > 0) {
        const float start = LengthOf(*_fill, Mini, Mini.Of(before / 100));
        anim->Insert(0, Stretch(*_fill, Mini, start, target, 0.25f, Ease::InOutCirc));
    }
}

void EnergyMeter::Bind() {
    _fill = &MustQ(*this, "energy-meter__fill");
    // Differs from every share of zero or more, so that even a first value of 0 gets past the
    // comparison in `SetEnergy`.
    _share = -1;
    _isShowing = false;
    InlineStyle().SetOpacity(0);
    HeroEnergy.Apply(*_fill, HeroEnergy.Min);
}

// Redraws only when the share changes: 50 of 100 and then 100 of 200 are both 0.5. A maximum of 0
// is ignored, since there is no share to compute. Unlike health, a value set before `Bind` isn't
// kept.
void EnergyMeter::SetEnergy(float current, float max) {
    if (max == 0 || !_fill || std::exchange(_share, current / max) == current / max) return;
    const BarLength& bar = IsEnemy ? EnemyEnergy : HeroEnergy;
    // `Of` gives an empty bar its minimum length of 3.5 units, so the fill has to be made
    // transparent to look empty.
    _fill->InlineStyle().SetOpacity(_share == 0 ? 0 : 1);
    bar.Apply(*_fill, bar.Of(_share));
}

MarbolenTween::Sequence EnergyMeter::Show() {
    // Changes at once, not when the animation ends, so `IsShowing` tells where the meter is
    // heading.
    _isShowing = true;
    const auto anim = _animShowHide.Begin();
    anim->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.05f));
    anim->Insert(0, MarbolenTween::ScaleFromTo(*this, 0.15f, 0.5f, 1, Ease::OutBack));
    anim->Insert(0, MarbolenTween::LeftFromTo(*this, -40, 0, 0.2f, Ease::OutBack));
    return anim;
}

MarbolenTween::Sequence EnergyMeter::Hide() {
    _isShowing = false;
    const auto anim = _animShowHide.Begin();
    anim->Insert(0, MarbolenTween::Fade(*this, 0, 0.15f, Ease::InCirc));
    anim->Insert(0, MarbolenTween::Scale(*this, 0.5f, 0.15f, Ease::InBack));
    anim->Insert(0, MarbolenTween::Left(*this, -40, 0.15f, Ease::InBack));
    return anim;
}

}  // namespace ui
