#include "ui/widgets/base/PressHandler.h"

#include "toolkit/core/Element.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {

constexpr double MillisecondsToFirstRepeat = 610, MillisecondsBetweenRepeats = 60;

MarbolenTween::Tween Make(toolkit::Element& part, const PressTween& t) {
    using namespace MarbolenTween;
    switch (t.What) {
        case PressTween::Scale:
            return t.From ? ScaleFromTo(part, t.Seconds, *t.From, t.To, t.Ease, t.Delay)
                          : Scale(part, t.To, t.Seconds, t.Ease, t.Delay);
        case PressTween::Turn:
            return Rotation(part, t.From.value_or(part.TransformRotation().z), t.To, t.Seconds,
                            t.Ease, t.Delay);
        case PressTween::Top:
            break;
    }
    return t.From ? TopFromTo(part, *t.From, t.To, t.Seconds, t.Ease, t.Delay)
                  : Top(part, t.To, t.Seconds, t.Ease, t.Delay);
}

}  // namespace

void PressHandler::RegisterCallbacksOnTarget() {
    using toolkit::Phase;
    toolkit::Element& target = *Target();
    const auto abort = [this](const toolkit::PointerEvent& event) {
        if (event.PointerId == _pointerId) Abort();
    };
    Subs.Add(target.On<toolkit::PointerDownEvent>([this](auto& down) { Press(down.PointerId); },
                                                  Phase::Trickle));
    Subs.Add(target.On<toolkit::PointerUpEvent>([this](auto& up) { Release(up.PointerId); },
                                                Phase::Trickle));
    Subs.Add(target.On<toolkit::PointerLeaveEvent>(
        [abort, &target](auto& leave) {
            if (leave.Target() == &target) abort(leave);
        },
        Phase::Trickle));
    Subs.Add(target.On<toolkit::PointerCancelEvent>(abort));
    Subs.Add(target.On<toolkit::PointerCaptureOutEvent>(abort));
    // It comes back as if it had never been pressed.
    Subs.Add(target.On<toolkit::DetachEvent>([this](auto&) {
        Abort();
        _tweens.End(true);
        _others.End(true);
    }));
}

void PressHandler::UnregisterCallbacksFromTarget() {
    Abort();
    Manipulator::UnregisterCallbacksFromTarget();
}

void PressHandler::Press(int pointerId) {
    // A click that waits for its tweens isn't lost by the next press.
    if (IsPressed() || (_clicksLater && _tweens.IsPlaying())) return;
    _pointerId = pointerId;
    if (!IsEnabled) return PlayAudioEvent(_look.DisabledSound);
    _looksPressed = true;
    Show(AnimateDown, _look.Down);
    PlayAudioEvent(_look.DownSound);
    if (!OnHold) return;
    // Only here, since a scroll can't begin on what has captured the pointer.
    Target()->Capture(pointerId);
    _isHeld = true;
    if (!_repeat) {
        _repeat = Target()->Schedule([this](auto) { RepeatHold(); });
        _repeat->Every(MillisecondsBetweenRepeats);
    }
    _repeat->ExecuteLater(MillisecondsToFirstRepeat);
    const Callback hold = OnHold;
    hold();
}

void PressHandler::RepeatHold() {
    if (!IsEnabled) return Abort();
    if (const Callback hold = OnHold) hold();
}

void PressHandler::EndHold() {
    _isHeld = false;
    if (_repeat) _repeat->Pause();
}

void PressHandler::Abort() {
    if (!IsPressed()) return;
    _pointerId = None;
    EndHold();
    if (std::exchange(_looksPressed, false)) Show(AnimateLeave, _look.Leave);
}

void PressHandler::Release(int pointerId) {
    if (pointerId != _pointerId) return;
    if (!IsEnabled) {
        // A hold may have gone as far as it can.
        const Callback click = _isHeld ? Callback() : OnDisabledClick;
        Abort();
        if (click) click();
        return;
    }
    const Callback click = _isHeld ? Callback() : OnClick ? OnClick : OnHold;
    const char* const sound = !_isHeld && OnClick ? _look.ClickSound : "";
    const Callback clicked = [click, sound] {
        if (click) click();
        PlayAudioEvent(sound);
    };
    _pointerId = None;
    _looksPressed = false;
    EndHold();
    Show(AnimateUp, _look.Up, _look.ClicksAfterTweens ? clicked : Callback());
    if (!_look.ClicksAfterTweens) clicked();
}

void PressHandler::Show(const Callback& own, std::span<const PressTween> tweens, Callback after) {
    _tweens.End();
    _others.End();
    if (own) own();
    const auto waits = _tweens.Begin(), others = _others.Begin();
    for (const PressTween& tween : tweens) {
        toolkit::Element* const part = *tween.Part ? _widget.Q(tween.Part) : &_widget;
        if (part) (tween.Waits ? waits : others)->Insert(0, Make(*part, tween));
    }
    _clicksLater = after != nullptr;
    waits->OnComplete = std::move(after);
}

}  // namespace ui
