#pragma once

#include "fight/core/FightUI.h"
#include "ui/core/utils/Pool.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// One shot of a gauge that holds several.
class GaugePipElement final : public TrovVisualElement {
public:
    bool IsActive() const { return HasClass("gauge-pip--active"); }
    void SetIsActive(bool active) { EnableClass("gauge-pip--active", active); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// What a fighter saves up for a power of his own: a bar, or pips. It pulses when it is ready.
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
    std::vector<std::pair<toolkit::ElementPtr, GaugePipElement*>> _pips;  // in their instances
    std::unique_ptr<Pool> _pool;
    Animation _pulse{*this};
};

}  // namespace ui
