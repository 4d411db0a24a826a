/*
 * Shows a gauge's progress either as the width of a fuel bar or as a number of lit pips, depending
 * on the gauge's style. UpdateData compares new data with `_shown` and updates classes, pulse, pip
 * count and value in this order. Pips come from a pool that is created when the first one is
 * needed, and return to it when the count falls.
 */
#include "screens/hud/GaugeElement.h"

#include <cmath>

#include "engine/device/Log.h"
#include "screens/hud/HudLook.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovShape.h"

namespace ui {

using fight::GaugeState, fight::GaugeStyle;
using toolkit::Length;

namespace {

const std::map<GaugeStyle, std::string> StyleClasses = {{GaugeStyle::None, "gauge--none"},
                                                        {GaugeStyle::Fuel, "gauge--fuel"},
                                                        {GaugeStyle::Ammo, "gauge--ammo"}};
const std::map<GaugeState, std::string> StateClasses = {{GaugeState::Inactive, "gauge--inactive"},
                                                        {GaugeState::Ready, "gauge--ready"},
                                                        {GaugeState::Active, "gauge--active"}};

}  // namespace

void GaugePipElement::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("is-active", &GaugePipElement::SetIsActive);
}

void GaugeElement::Bind() {
    _ammo = Q("ammo-container");
    _fuel = Q("fuel-fill-bar");
    // Data may arrive before the elements are found. Resetting `_shown` makes UpdateData see the
    // stored gauge as a change and apply it in full. If it equals a default gauge, UpdateData
    // returns at once and the "hidden" class stays.
    const fight::UIGaugeData gauge = std::exchange(_shown, {});
    AddClass("hidden");
    UpdateData(gauge);
}

void GaugeElement::UpdateData(const fight::UIGaugeData& gauge) {
    if (gauge == _shown) return;
    const fight::UIGaugeData before = std::exchange(_shown, gauge);
    EnableClass("hidden", !gauge.Enabled);
    if (gauge.CurrentStyle != before.CurrentStyle) {
        SwapInClassList(*this, gauge.CurrentStyle, StyleClasses);
    }
    if (gauge.CurrentState != before.CurrentState) {
        SwapInClassList(*this, gauge.CurrentState, StateClasses);
    }
    HudLook::SetPulsing(*this, _pulse, gauge.CurrentState == GaugeState::Ready);
    // The count comes first, because SetValue distributes the progress over the pips that exist by
    // then.
    SetCount(gauge.NumPips);
    SetValue(gauge.Progress);
}

void GaugeElement::SetCount(int count) {
    if (!_ammo) return;
    // A negative count is treated as 0. Otherwise the loop would go on after the last pip and read
    // from an empty vector.
    while (static_cast<int>(_pips.size()) > std::max(count, 0)) {
        // This copies the owning pointer, so the instance stays alive after its entry is popped.
        const auto [instance, pip] = _pips.back();
        _pips.pop_back();
        instance->RemoveFromHierarchy();
        _pool->ReturnToPool(instance);
    }
    if (static_cast<int>(_pips.size()) < count && !_pool) {
        const auto document = UserInterface::Current().Documents().Layout("GaugePipElement");
        if (!document) return engine::Log::Error("GaugeElement: loading the pip markup failed");
        _pool = std::make_unique<Pool>(10, true, document);
    }
    while (static_cast<int>(_pips.size()) < count) {
        const toolkit::ElementPtr instance = _pool->GetItem();
        auto* const pip = instance->Q<GaugePipElement>();
        // Markup without a pip ends the method, since the loop would otherwise never reach the
        // count.
        if (!pip) return _pool->ReturnToPool(instance);
        instance->AddClass("gauge__pip");
        _ammo->Add(instance);
        _pips.emplace_back(instance, pip);
    }
}

void GaugeElement::SetValue(float value) {
    // Clamping wouldn't remove NaN, so such values are rejected and the previous display stays.
    if (!std::isfinite(value)) {
        return engine::Log::Warning("GaugeElement.SetValue() - Invalid value");
    }
    const float share = std::clamp(value, 0.f, 1.f);
    if (_shown.CurrentStyle == GaugeStyle::Ammo) {
        // Round up, so that an almost complete pip counts as a whole one.
        const float lit = std::ceil(share * 1000) / 1000 * static_cast<float>(_pips.size());
        // With three pips and a share of 0.6666, `lit` is 0.667 * 3 = 2.001: two pips light up and
        // the third stays dark. The small tolerance absorbs floating-point error in the product.
        for (size_t i = 0; i < _pips.size(); ++i) {
            _pips[i].second->SetIsActive(static_cast<float>(i + 1) <= lit + 0.0001f);
        }
    } else if (_fuel && _shown.CurrentStyle == GaugeStyle::Fuel) {
        _fuel->InlineStyle().SetWidth(Length::Percent(share * 100));
        _fuel->InlineStyle().SetOpacity(value > 0 ? 1 : 0);
        if (auto* const shape = dynamic_cast<TrovShape*>(_fuel)) {
            shape->SetGradientRevealFraction(share);
        }
    }
}

}  // namespace ui
