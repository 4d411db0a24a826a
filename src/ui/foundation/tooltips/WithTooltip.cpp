#include "ui/foundation/tooltips/WithTooltip.h"

#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

using toolkit::Phase;
using toolkit::PointerType;

namespace ui {

void AnyWithTooltip::Awake() {
    SetPicking(toolkit::Picking::Position);
    Subs.Add(base::Subscription([this] { _pointer.Clear(); }));
    if (!_suppressed) Listen();
}

void AnyWithTooltip::Listen() {
    _pointer.Clear();
    _pointer.Add(On<toolkit::PointerDownEvent>([this](auto& event) { OnPointerDown(event); },
                                               Phase::Trickle));
    _pointer.Add(
        On<toolkit::PointerUpEvent>([this](auto& event) { OnPointerUp(event); }, Phase::Trickle));
    _pointer.Add(On<toolkit::PointerCaptureOutEvent>([this](auto& event) { OnPointerUp(event); },
                                                     Phase::Trickle));
    _pointer.Add(On<toolkit::PointerCancelEvent>(
        [this](auto& event) {
            if (event.PointerType == PointerType::Touch) ReleaseUp();
        },
        Phase::Trickle));
    _pointer.Add(On<toolkit::PointerOverEvent>([this](auto& event) { OnPointerOver(event); },
                                               Phase::Trickle));
    _pointer.Add(
        On<toolkit::PointerOutEvent>([this](auto& event) { OnPointerOut(event); }, Phase::Trickle));
}

void AnyWithTooltip::SuppressTooltip(bool suppress) {
    _suppressed = suppress;
    suppress ? _pointer.Clear() : Listen();
}

void AnyWithTooltip::SetInMotion(bool inMotion) {
    if (inMotion) HideTooltip();
    _inMotion = inMotion;
    CancelTimer();
}

void AnyWithTooltip::OnPointerDown(toolkit::PointerDownEvent& event) {
    Capture(event.PointerId);
    StartTimer();
}

void AnyWithTooltip::OnPointerUp(toolkit::PointerEvent& event) {
    ReleaseUp();
    Release(event.PointerId);
}

void AnyWithTooltip::OnPointerOver(toolkit::PointerOverEvent& event) {
    if (event.PointerType != PointerType::Touch) return;
    Capture(event.PointerId);
    StartTimer();
}

void AnyWithTooltip::OnPointerOut(toolkit::PointerOutEvent& event) {
    const bool hasTouchscreen = engine::Device::Current().Type != "Desktop";
    if (hasTouchscreen || event.PointerType == PointerType::Touch) return;
    if (!_tooltip) {
        CancelTimer();
    } else if (!WorldBound().Contains(event.Position)) {
        OnPointerUp(event);
    }
}

void AnyWithTooltip::ReleaseUp() {
    CancelTimer();
    HideTooltip();
}

void AnyWithTooltip::StartTimer() {
    if (_tooltip || (_pressTimer && _pressTimer->IsActive())) return;
    _pressTimer = Schedule([this](auto) { OnShowTooltip(); });
    _pressTimer->StartingIn(static_cast<double>(TimeUntilTooltipInMs));
}

void AnyWithTooltip::CancelTimer() {
    if (_pressTimer) _pressTimer->Pause();
}

void AnyWithTooltip::OnShowTooltip() {
    if (_tooltip || _suppressed || _inMotion) return;
    const toolkit::ElementPtr container =
        UserInterface::Current().Documents().Instantiate(TooltipTypeName());
    AnyTooltip* tooltip = container ? FindTooltip(*container) : nullptr;
    if (!tooltip) {
        return engine::Log::Error("WithTooltip - Could not find type " + TooltipTypeName() +
                                  " in Tooltip Asset.");
    }
    _container = container;
    _tooltip = tooltip;
    // The tooltip may still be disappearing after this element has been destroyed.
    tooltip->HideCallback = [weak = weak_from_this(), shown = std::weak_ptr(container)] {
        if (const auto self = weak.lock()) static_cast<AnyWithTooltip&>(*self).HideCompleted();
        if (const auto left = shown.lock()) left->RemoveFromHierarchy();
    };
    AbsoluteFill(*container);
    _firstLayout = container->On<toolkit::GeometryEvent>([this](auto&) { BeginShow(); });
    GetPanel()->Root().Add(container);
}

void AnyWithTooltip::BeginShow() {
    _firstLayout.End();
    if (!FillTooltip(*_tooltip)) {
        engine::Log::Error("Insufficient Data to show tooltip.");
        return HideCompleted();
    }
    _tooltip->Show(*this);
}

void AnyWithTooltip::HideTooltip() {
    if (!_tooltip || std::exchange(_isHiding, true)) return;
    _tooltip->Hide();
}

void AnyWithTooltip::HideCompleted() {
    _isHiding = false;
    _tooltip = nullptr;
    if (const auto container = std::exchange(_container, nullptr)) container->RemoveFromHierarchy();
}

}  // namespace ui
