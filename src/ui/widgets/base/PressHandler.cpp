/*
 * Follows one pointer from press to release and turns it into a click, a repeated hold or nothing.
 * `_pointerId` is the state that decides: `Press` sets it, and events from other pointers are
 * ignored until `Release` or `Abort` resets it. Each of these changes plays its animations through
 * `Show`, which takes a `Phase` as a table of what to play. Callbacks run as local copies and
 * after the handler's own state is settled, because they may destroy the handler together with its
 * widget.
 */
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
        // A turn is always given both ends, so without `From` the current angle is read when the
        // tween is made.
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

// Holds pointers to members, so that one `Show` can pick the matching callback and tweens for all
// three phases.
struct PressHandler::Phase {
    Callback PressHandler::*Own;
    std::span<const PressTween> PressLook::*Others;
    PressTween Ground, Top;  // tweens of the parts that the look names
};

const PressHandler::Phase PressHandler::Down{&PressHandler::AnimateDown,
                                             &PressLook::Down,
                                             {"", PressTween::Scale, 1, 0.85f, 0.25f},
                                             {"", PressTween::Scale, 1, 0.65f, 0.5f}};
// `From` is unset because a press can be aborted while the parts are still shrinking. They then
// grow back from the size they have reached.
const PressHandler::Phase PressHandler::Leave{&PressHandler::AnimateLeave,
                                              &PressLook::Leave,
                                              {"", PressTween::Scale, {}, 1, 0.15f},
                                              {"", PressTween::Scale, {}, 1, 0.2f}};
const PressHandler::Phase PressHandler::Up{
    &PressHandler::AnimateUp,
    &PressLook::Up,
    {"", PressTween::Scale, 0.85f, 1, 0.25f, engine::Ease::OutBack},
    {"", PressTween::Scale, 0.65f, 1, 0.1f, engine::Ease::OutBack}};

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
            // Leaving a child also passes through here on its way down, but the finger may still
            // be on the target.
            if (leave.Target() == &target) abort(leave);
        },
        Phase::Trickle));
    Subs.Add(target.On<toolkit::PointerCancelEvent>(abort));
    Subs.Add(target.On<toolkit::PointerCaptureOutEvent>(abort));
    // Reset the widget, so that it doesn't look pressed when it is attached again.
    Subs.Add(target.On<toolkit::DetachEvent>([this](auto&) {
        // Aborting comes first, because it may start the leave tweens, which the next two calls
        // then end.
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
    // Ignore presses while a click waits for its tweens, because a new press would discard the
    // click.
    if (IsPressed() || (_clicksLater && _tweens.IsPlaying())) return;
    // The pointer is stored even if the widget is disabled, so that `Release` can report the
    // disabled click. `_looksPressed` stays false then, and `Abort` plays no leave animation.
    _pointerId = pointerId;
    if (!IsEnabled) return PlayAudioEvent(_look.DisabledSound);
    _looksPressed = true;
    Show(Down);
    PlayAudioEvent(_look.DownSound);
    if (!OnHold) return;
    // Only holds capture the pointer, because a scroll can't start on a captured pointer.
    Target()->Capture(pointerId);
    _isHeld = true;
    if (!_repeat) {
        _repeat = Target()->Schedule([this](auto) { RepeatHold(); });
        _repeat->Every(MillisecondsBetweenRepeats);
    }
    // The first repeat comes after 610 ms, the later ones every 60 ms. The scheduled item is made
    // once and reused by later holds.
    _repeat->ExecuteLater(MillisecondsToFirstRepeat);
    // The copy keeps the function alive if it removes the widget. Nothing may touch members after
    // the call.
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
    // Clears the flag before the animation starts, so the leave animation plays once per press.
    if (std::exchange(_looksPressed, false)) Show(Leave);
}

void PressHandler::Release(int pointerId) {
    if (pointerId != _pointerId) return;
    if (!IsEnabled) {
        // The hold itself may have disabled the widget, for example by reaching a limit. That
        // doesn't count as a click on a disabled widget.
        const Callback click = _isHeld ? Callback() : OnDisabledClick;
        Abort();
        if (click) click();
        return;
    }
    // A hold has already done its work, so its release calls nothing. `OnHold` serves as the click
    // if no hold began, for example when the widget was disabled at the press and enabled before
    // the release.
    const Callback click = _isHeld ? Callback() : OnClick ? OnClick : OnHold;
    const char* const sound = !_isHeld && OnClick ? _look.ClickSound : "";
    // Captures copies instead of `this`, because the click may destroy the handler before the
    // sound plays.
    const Callback clicked = [click, sound] {
        if (click) click();
        PlayAudioEvent(sound);
    };
    _pointerId = None;
    _looksPressed = false;
    EndHold();
    Show(Up, _look.ClicksAfterTweens ? clicked : Callback());
    if (!_look.ClicksAfterTweens) clicked();
}

void PressHandler::Show(const Phase& phase, Callback after) {
    // Ends the previous phase first, so that its tweens don't compete with the new ones for the
    // same parts.
    _tweens.End();
    _others.End();
    if (const Callback& own = this->*phase.Own) own();
    const auto waits = _tweens.Begin(), others = _others.Begin();
    const auto add = [&](const char* name, const PressTween& tween) {
        // Null means that the look has no such part, while "" stands for the widget itself. Names
        // that aren't found are skipped.
        if (!name) return;
        toolkit::Element* const part = *name ? _widget.Q(name) : &_widget;
        if (part) (tween.Waits ? waits : others)->Insert(0, Make(*part, tween));
    };
    add(_look.Ground, phase.Ground);
    add(_look.Top, phase.Top);
    for (const PressTween& tween : _look.*phase.Others) add(tween.Part, tween);
    // Must be read before `after` is moved away. `Press` uses it to tell whether a click is still
    // pending.
    _clicksLater = after != nullptr;
    waits->OnComplete = std::move(after);
}

}  // namespace ui
