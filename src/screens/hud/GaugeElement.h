#pragma once

#include "fight/core/FightUI.h"
#include "ui/core/utils/Pool.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A pip of a gauge, which stands for one of several shots.
class GaugePipElement final : public TrovVisualElement {
public:
    bool IsActive() const { return HasClass("gauge-pip--active"); }
    void SetIsActive(bool active) { EnableClass("gauge-pip--active", active); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// Shows how far a fighter has charged a power, as a bar or as pips. It pulses when the power is
/// ready.
class GaugeElement final : public VisualElementWithSubscriptions {
public:
    void UpdateData(const fight::UIGaugeData& gauge);

protected:
    void Bind() override;

private:
    void SetCount(int count);
    void SetValue(float value);

    fight::UIGaugeData _shown;
    Element *_ammo = nullptr, *_fuel = nullptr;
    std::vector<std::pair<toolkit::ElementPtr, GaugePipElement*>> _pips;  // with their instances
    std::unique_ptr<Pool> _pool;
    Animation _pulse{*this};
};

}  // namespace ui
