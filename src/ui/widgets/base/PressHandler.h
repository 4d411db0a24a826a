#pragma once

#include <functional>
#include <optional>
#include <span>

#include "toolkit/core/Manipulator.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// An animation that a press plays on a part of the widget, which is given by name, or on the
/// widget itself for "".
struct PressTween {
    enum Kind : uint8_t { Scale, Turn, Top };

    const char* Part;
    Kind What;
    std::optional<float> From;  // unset to start from the current value
    float To, Seconds;
    engine::Ease Ease = engine::Ease::OutCirc;
    float Delay = 0;
    bool Waits = true;  // whether `ClicksAfterTweens` waits for this tween
};

/// How a kind of widget looks and sounds when it is pressed.
struct PressLook {
    /// Parts that shrink while pressed, as on most buttons. `Top` shrinks more than `Ground`.
    const char *Ground = nullptr, *Top = nullptr;
    std::span<const PressTween> Down, Leave, Up;  ///< all other animations
    const char *DownSound = "", *DisabledSound = "", *ClickSound = "";
    bool ClicksAfterTweens = false;
};

/// Turns a press on an element into a single click. The element is the widget itself or an
/// invisible button on top of it. The press is canceled if the finger slides off or starts to
/// scroll; a second finger has no effect. If `OnHold` is set, it is called when the press starts
/// and then repeatedly while the press lasts, instead of `OnClick`. Any callback may remove the
/// widget.
class PressHandler final : public toolkit::Manipulator {
public:
    using Callback = std::function<void()>;

    /// `widget` contains the parts that `look` animates, and owns the handler.
    explicit PressHandler(toolkit::Element& widget, const PressLook& look = {})
        : _widget(widget), _look(look), _tweens(widget), _others(widget) {}
    ~PressHandler() override { EndHold(); }

    bool IsEnabled = true;
    Callback OnClick, OnDisabledClick, OnHold;
    // Called before the tweens of the look start.
    Callback AnimateDown, AnimateLeave, AnimateUp;

    bool IsPressed() const { return _pointerId != None; }
    /// Ends a press without a click.
    void Abort();

protected:
    void RegisterCallbacksOnTarget() override;
    void UnregisterCallbacksFromTarget() override;

private:
    static constexpr int None = -1;

    void Press(int pointerId);
    void Release(int pointerId);
    void RepeatHold();
    void EndHold();
    struct Phase;
    static const Phase Down, Leave, Up;
    void Show(const Phase& phase, Callback after = {});

    toolkit::Element& _widget;
    const PressLook _look;
    int _pointerId = None;
    bool _looksPressed = false;
    bool _isHeld = false;
    toolkit::ItemPtr _repeat;
    bool _clicksLater = false;   // the click follows when the tweens have ended
    Animation _tweens, _others;  // clicks don't wait for `_others`
};

}  // namespace ui
