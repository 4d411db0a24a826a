#pragma once

#include "fight/core/FightUI.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// A pip of an ability meter, which stands for one shot.
class AbilityMeterAmmoPip final : public VisualElementWithSubscriptions {
public:
    bool IsActive() const { return _isActive; }
    void SetActive(bool active, bool skipAnim = false);

private:
    bool _isActive = false;
    Animation _anim{*this};
};

enum class AbilityMeterType { FUEL, AMMO, VENOM };
ENUM_NAMES(AbilityMeterType, FUEL, AMMO, VENOM)

/// Shows how far a hero has charged an ability, from 0 to 100, as a bar or as pips. Venom is a bar
/// with bubbles behind it. The owner sets the type and activates the meter; until then it ignores
/// values.
class AbilityMeter final : public VisualElementWithSubscriptions {
public:
    void SetType(AbilityMeterType type);
    void SetMaxPips(int count);
    /// Sets the side of the screen, "left" or "right". It selects the venom effect.
    void SetSide(const std::string& side);
    void SetActive(bool active);
    /// The meter pulses in the state `Ready`.
    void SetGaugeState(fight::GaugeState state);
    void SetValue(float value, bool skipAnim = false);
    /// Returns the last value that was shown as a bar.
    float GetValue() const { return _value; }

protected:
    void Bind() override;
    void Dispose() override;

private:
    void BuildPips();
    void ShowVenom();

    AbilityMeterType _type = AbilityMeterType::AMMO;
    std::string _side = "left";
    int _maxPips = 5;
    bool _isActive = false;
    float _value = 100;
    Element *_bar = nullptr, *_particles = nullptr, *_ammo = nullptr;
    std::vector<AbilityMeterAmmoPip*> _pips;
    Animation _anim{*this}, _pulse{*this};
};

}  // namespace ui
