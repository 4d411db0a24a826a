/*
 * Shows an ability's charge as a bar, as ammo pips or as venom, which the shared UIVFXController
 * draws. The setters for side, number of pips and activity store their values even if the elements
 * are missing, and Bind applies them once it has found the elements. SetValue sends a value to the
 * pips or to the bar, and for venom to the effects as well. The effects have separate calls for
 * left and right, so the side decides which of them is used.
 */
#include "screens/hud/AbilityMeter.h"

#include <cmath>

#include "engine/device/Log.h"
#include "screens/hud/HudLook.h"
#include "screens/hud/Meters.h"
#include "ui/core/utils/UIVFXController.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;

namespace {

constexpr BarLength Bar{3, 88};

const std::map<AbilityMeterType, std::string> TypeClasses = {{AbilityMeterType::FUEL, "fuel"},
                                                             {AbilityMeterType::AMMO, "ammo"},
                                                             {AbilityMeterType::VENOM, "venom"}};

}  // namespace

void AbilityMeterAmmoPip::SetActive(bool active, bool skipAnim) {
    // Stores the new state and stops if it is the old one, so that SetValue can go through all
    // pips without replaying the animation of those that don't change.
    if (active == std::exchange(_isActive, active)) return;
    const auto anim = _anim.Begin();
    Element* const light = Q("fg");
    if (skipAnim || !GetPanel()) {
        if (light) light->InlineStyle().SetOpacity(active);
        return;
    }
    // Starts from dark, so that the fade to full light can be seen.
    if (light && active) light->InlineStyle().SetOpacity(0);
    if (light) {
        // The flag serves as the target opacity, 1 or 0. Going out starts 0.1 s late, after the
        // flash has begun.
        anim->Insert(active ? 0 : 0.1f, MarbolenTween::Fade(*light, active, active ? 0.45f : 0.25f,
                                                            active ? Ease::OutCirc : Ease::InCirc));
    }
    if (Element* const flash = Q("flash")) {
        anim->Insert(0, active ? MarbolenTween::Flicker(*flash, 6, 0.25f, 0, {}, false)
                               : MarbolenTween::Flicker(*flash, 3, 0.12f));
    }
    anim->Insert(0, MarbolenTween::ScaleFromTo(*this, 0.25f, active ? 1.5f : 2, 1, Ease::OutBack));
}

void AbilityMeter::Bind() {
    _bar = Q("gauge-bar");
    _particles = Q("particle-render-texture");
    _ammo = Q("ammo");
    _pips.clear();
    for (int i = 0; i < 5; ++i) {
        if (auto* const pip =
                TryQFromInstance<AbilityMeterAmmoPip>(*this, "pip-" + std::to_string(i))) {
            _pips.push_back(pip);
        }
    }
    // Pips that are already in the document are used if their number is right. If it has 5 and 3
    // are wanted, they are built anew.
    if (static_cast<int>(_pips.size()) != _maxPips) BuildPips();
    if (_bar) Bar.Apply(*_bar, Bar.Of(_value / 100));
    SetSide(_side);
    SetActive(_isActive);
}

void AbilityMeter::Dispose() {
    // The effects are shared and would go on bubbling without the meter. This also clears
    // `_isActive`, so a meter that is bound again stays hidden until it is activated.
    SetActive(false);
    VisualElementWithSubscriptions::Dispose();
}

void AbilityMeter::SetType(AbilityMeterType type) {
    SwapInClassList(*this, type, TypeClasses);
    _type = type;
    ShowVenom();
}

void AbilityMeter::SetMaxPips(int count) {
    if (count != std::exchange(_maxPips, count)) BuildPips();
}

void AbilityMeter::BuildPips() {
    // The number is already stored, so Bind can build the pips later.
    if (!_ammo) return;
    // These pointers refer to children of `_ammo`, so they have to go along with them.
    _pips.clear();
    _ammo->Clear();
    for (int i = 0; i < _maxPips; ++i) {
        Element& instance = AddInstance(*_ammo, "AbilityMeterAmmoPip");
        // Bind looks for the pips by these names.
        instance.SetName("pip-" + std::to_string(i));
        instance.AddClass("ability-meter__pip");
        _pips.push_back(&MustQ<AbilityMeterAmmoPip>(instance));
    }
}

void AbilityMeter::SetSide(const std::string& side) {
    _side = side;
    const auto* const effects = UIVFXController::Instance();
    if (!effects || !_particles) return;
    const auto& picture = side == "right" ? effects->GetAbilityMeterVenomRightTexture()
                                          : effects->GetAbilityMeterVenomLeftTexture();
    if (picture) SetBackgroundImage(*_particles, picture);
}

void AbilityMeter::SetActive(bool active) {
    _isActive = active;
    InlineStyle().SetOpacity(active);
    ShowVenom();
}

void AbilityMeter::SetGaugeState(fight::GaugeState state) {
    HudLook::SetPulsing(*this, _pulse, state == fight::GaugeState::Ready);
}

void AbilityMeter::ShowVenom() {
    if (auto* const effects = UIVFXController::Instance()) {
        // Depends on both activity and type, so SetActive and SetType each call this after a
        // change.
        const bool bubbles = _isActive && _type == AbilityMeterType::VENOM;
        _side == "right" ? effects->SetAbilityMeterEnabledRight(bubbles)
                         : effects->SetAbilityMeterEnabledLeft(bubbles);
    }
}

void AbilityMeter::SetValue(float value, bool skipAnim) {
    if (!std::isfinite(value)) {
        return engine::Log::Information(":: AbilityMeter - SetValue() - bad value");
    }
    const auto anim = _anim.Begin();
    // An inactive meter drops the value without storing it, so it has to be set again after
    // activation.
    if (!_isActive) return;
    if (_type == AbilityMeterType::AMMO) {
        // Rounds to whole pips: with 5 pips, a value of 60 gives 3, which lights pips 0 to 2.
        // Values outside 0 to 100 count as the nearest limit.
        const float lit =
            std::nearbyint(std::clamp(value / 100, 0.f, 1.f) * static_cast<float>(_pips.size()));
        for (size_t i = 0; i < _pips.size(); ++i) {
            _pips[i]->SetActive(static_cast<float>(i) < lit, skipAnim);
        }
        return;
    }
    // The old value is kept as a starting point for the bar's animation.
    const float before = std::exchange(_value, value);
    if (_type == AbilityMeterType::VENOM) {
        if (auto* const effects = UIVFXController::Instance()) {
            _side == "right" ? effects->SetAbilityMeterVenomRight(value)
                             : effects->SetAbilityMeterVenomLeft(value);
        }
    }
    if (!_bar) return;
    _bar->InlineStyle().SetOpacity(value > 0);
    const float to = Bar.Of(value / 100), now = _bar->Layout().width;
    if (skipAnim) return Bar.Apply(*_bar, to);
    // Starts from the current width, so a bar that is still moving goes on without a jump. Before
    // the first layout there is no usable width, and the length for the previous value takes its
    // place.
    anim->Insert(0, MarbolenTween::FloatUpdate(
                        std::isfinite(now) && now > 0 ? now : Bar.Of(before / 100), to, 0.25f,
                        Ease::InOutCirc, 0, [this](float length) { Bar.Apply(*_bar, length); }));
}

}  // namespace ui
