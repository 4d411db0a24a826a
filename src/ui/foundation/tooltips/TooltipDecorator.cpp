/*
 * Shows a tooltip over its target's panel and takes it away again. A press on the hitbox reaches
 * `StartTimer`, whose scheduled item calls `Show`; that creates the document, has it filled and
 * adds it to the panel's root. Whatever ends the tooltip goes through `RequestHide`, which also
 * cancels a pending show. `_container` is set exactly while a tooltip is visible, and `Show` and
 * `RequestHide` rely on it. With a fullscreen overlay, the overlay receives the closing tap;
 * without one, the end of the press closes the tooltip.
 */
#include "ui/foundation/tooltips/TooltipDecorator.h"

#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

using toolkit::Phase;
using toolkit::PointerType;

namespace ui {

namespace {
/// How far a finger may move during a press without closing the tooltip.
constexpr float DragDistance = 10;
}  // namespace

AnyTooltipDecorator::AnyTooltipDecorator(toolkit::Element& target, std::string tooltipId,
                                         std::string typeName, Fill fill,
                                         const TooltipOptions& options)
    : _target(target.weak_from_this()),
      _hitbox((options.Hitbox ? *options.Hitbox : target).weak_from_this()),
      _tooltipId(std::move(tooltipId)),
      _typeName(std::move(typeName)),
      _assetKey(options.AssetKey.empty() ? _typeName : options.AssetKey),
      _fill(std::move(fill)),
      _fullscreenOverlay(options.FullscreenOverlay) {
    _subs.Add(target.On<toolkit::DetachEvent>([this](auto&) { Dispose(); }));
    _targetPlace = target.WorldBound();
    _placeCheck = target.Schedule([this, &target](auto) {
        const toolkit::Rect place = target.WorldBound();
        const toolkit::Rect before = std::exchange(_targetPlace, place);
        // The first placement by the layout is not a movement, so it doesn't count. After that,
        // even the smallest change of place or size hides the tooltip.
        if (toolkit::IsPlaced(before) && before != place) RequestHide();
    });
    _placeCheck->Every(0);
    if (options.ShowInstantly) {
        Show();
        // Set only after `Show`, which refuses to work while suppressed. No pointer handlers exist
        // yet, so presses have no effect until `SuppressTooltip(false)` adds them.
        _suppressed = true;
    } else {
        Listen();
    }
}

void AnyTooltipDecorator::Listen() {
    const auto hitbox = _hitbox.lock();
    if (!hitbox) return;
    const auto on = [&]<class E>(std::type_identity<E>, auto handler) {
        _pointer.Add(hitbox->On<E>(std::move(handler), Phase::Trickle));
    };
    on(std::type_identity<toolkit::PointerDownEvent>(), [this](auto& down) {
        _pressedAt = down.Position;
        StartTimer();
    });
    on(std::type_identity<toolkit::PointerUpEvent>(), [this](auto&) { _pressedAt.reset(); });
    // With an overlay, the release of the opening press must leave the tooltip open, so none of
    // the handlers below are wanted.
    if (_fullscreenOverlay) return;
    const auto release = [this](auto&) { RequestHide(); };
    on(std::type_identity<toolkit::PointerUpEvent>(), release);
    on(std::type_identity<toolkit::PointerCaptureOutEvent>(), release);
    on(std::type_identity<toolkit::PointerOverEvent>(), [this](auto& event) {
        if (event.PointerType == PointerType::Touch) StartTimer();
    });
    on(std::type_identity<toolkit::PointerOutEvent>(), [this](auto& event) {
        if (event.PointerType != PointerType::Touch) RequestHide();
    });
    const auto lost = [this](auto& event) {
        if (event.PointerType == PointerType::Touch) RequestHide();
    };
    on(std::type_identity<toolkit::PointerLeaveEvent>(), lost);
    on(std::type_identity<toolkit::PointerCancelEvent>(), lost);
    // Catches a finger that is lifted anywhere, even if the hitbox doesn't get the event.
    _pointer.Add(
        engine::World::Current().Input.FingerUp().Subscribe([this](auto&) { RequestHide(); }));
}

void AnyTooltipDecorator::SuppressTooltip(bool suppress) {
    _suppressed = suppress;
    // Clearing first keeps repeated calls with `false` from adding the handlers twice. A visible
    // tooltip is not hidden by this, and its overlay can still close it.
    _pointer.Clear();
    if (!suppress) Listen();
}

void AnyTooltipDecorator::SetInMotion(bool inMotion) {
    if (inMotion) RequestHide();
    _inMotion = inMotion;
}

void AnyTooltipDecorator::StartTimer() {
    const auto target = _target.lock();
    // A press leads to several events that end up here; only the first may schedule a show.
    if (_container || !target || (_pressTimer && _pressTimer->IsActive())) return;
    _pressTimer = target->Schedule([this](auto) { Show(); });
}

void AnyTooltipDecorator::CancelTimer() {
    if (_pressTimer) _pressTimer->Pause();
}

void AnyTooltipDecorator::RequestHide() {
    CancelTimer();
    if (_container) Hide();
}

void AnyTooltipDecorator::Show() {
    const auto target = _target.lock();
    // `_fill` is empty if the decorator was created without data. Without a panel, there is no
    // root to add the tooltip to.
    if (_container || _suppressed || _inMotion || !_fill || !target || !target->GetPanel()) return;
    if (!_layout) _layout = UserInterface::Current().Documents().Layout(_assetKey);
    const toolkit::ElementPtr container = _layout ? _layout->Instantiate() : nullptr;
    AnyTooltip* tooltip = container ? _fill(*container) : nullptr;
    if (!tooltip) {
        return engine::Log::Error("TooltipDecorator - Could not find type " + _typeName +
                                  " in Tooltip Asset.");
    }
    // Set only once the tooltip has been found, so that a later press can try again after a
    // failure.
    _container = container;
    _tooltip = tooltip;
    AbsoluteFill(*container);
    if (_fullscreenOverlay) {
        const auto overlay = std::make_shared<toolkit::Element>();
        overlay->SetName("FullscreenOverlay");
        AbsoluteFill(*overlay);
        overlay
            ->On<toolkit::ClickEvent>([this](auto& click) {
                click.StopPropagation();
                RequestHide();
            })
            .Keep();
        // If the press turns into a drag, the overlay must not keep it from scrolling a list.
        overlay
            ->On<toolkit::PointerMoveEvent>([this](auto& move) {
                // A press at y 150 that moves to 145 keeps the tooltip, while one that moves to
                // 120 closes it, being 30 away. Without a recorded press, moves are ignored.
                if (_pressedAt && (move.Position - *_pressedAt).Length() > DragDistance) {
                    RequestHide();
                }
            })
            .Keep();
        // The overlay now covers the hitbox, so the opening press may end here instead of there.
        overlay->On<toolkit::PointerUpEvent>([this](auto&) { _pressedAt.reset(); }).Keep();
        // The first child lies behind the others, so the overlay doesn't cover the tooltip.
        container->Insert(0, overlay);
    } else {
        container
            ->On<toolkit::PointerOutEvent>([this](auto& event) {
                // Removing the tooltip sends this event, too; then `_tooltip` is null.
                if (_tooltip && !_tooltip->WorldBound().Contains(event.Position)) RequestHide();
            })
            .Keep();
    }
    tooltip->Show(*target);
    target->GetPanel()->Root().Add(container);
    _visibleSince = engine::Time().realtime;
    const auto& screenName = TooltipAnalytics::GetCurrentScreenName;
    // Remembered now, because another screen may be current when the tooltip is dismissed.
    _screenName = screenName ? screenName() : std::string();
}

void AnyTooltipDecorator::ReportDismissed() const {
    if (const auto& dismissed = TooltipAnalytics::OnTooltipDismissed) {
        dismissed(_screenName, _tooltipId, engine::Time().realtime - _visibleSince);
    }
}

void AnyTooltipDecorator::Hide() {
    ReportDismissed();
    // Both members are cleared before the tooltip is hidden and removed. Events sent meanwhile may
    // call `RequestHide` again, which then does nothing, so the dismissal is reported once. The
    // local pointer keeps the elements alive until the end.
    const toolkit::ElementPtr container = std::exchange(_container, nullptr);
    std::exchange(_tooltip, nullptr)->Hide();
    container->RemoveFromHierarchy();
}

void AnyTooltipDecorator::Dispose() {
    // May run twice, on detaching and on destruction; the second time there is nothing left to
    // hide or clear.
    RequestHide();
    if (_placeCheck) _placeCheck->Pause();
    _pointer.Clear();
    _subs.Clear();
}

}  // namespace ui
