#pragma once

#include "fight/core/FightUI.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// One shot of an ability meter.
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

/// What a hero saves up for an ability, from 0 to 100: a bar, or pips. Venom bubbles behind its
/// bar. Its owner chooses what it is and activates it; until then it takes no values.
class AbilityMeter final : public VisualElementWithSubscriptions {
public:
    void SetType(AbilityMeterType type);
    void SetMaxPips(int count);
    /// "left" or "right": the side of the screen, whose venom it shows.
    void SetSide(const std::string& side);
    void SetActive(bool active);
    /// It pulses when it is ready.
    void SetGaugeState(fight::GaugeState state);
    void SetValue(float value, bool skipAnim = false);
    /// The last one of a bar.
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
