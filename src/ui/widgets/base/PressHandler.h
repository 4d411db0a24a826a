#pragma once

#include <functional>
#include <optional>
#include <span>

#include "toolkit/core/Manipulator.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// What a press moves: a part of the widget, by name, or the widget itself for "".
struct PressTween {
    enum Kind : uint8_t { Scale, Turn, Top };

    const char* Part;
    Kind What;
    std::optional<float> From;  // none: from where it is
    float To, Seconds;
    engine::Ease Ease = engine::Ease::OutCirc;
    float Delay = 0;
    bool Waits = true;  // a click that comes after the tweens waits for this one too
};

/// How a kind of widget looks and sounds when it is pressed.
struct PressLook {
    /// Parts that give way, as most buttons do; what stands on the ground gives way more.
    const char *Ground = nullptr, *Top = nullptr;
    std::span<const PressTween> Down, Leave, Up;  ///< all else that moves
    const char *DownSound = "", *DisabledSound = "", *ClickSound = "";
    bool ClicksAfterTweens = false;
};

/// Makes one click out of one press on an element, which is the widget or an invisible button over
/// it. A finger that slides off takes its press back, as does a scroll that begins on it; a second
/// finger changes nothing. Where there is `OnHold`, that is called at the press and then again and
/// again while it lasts, instead of the click. Any callback may remove the widget.
class PressHandler final : public toolkit::Manipulator {
public:
    using Callback = std::function<void()>;

    /// `widget` has the parts that the look moves, and owns the handler.
    explicit PressHandler(toolkit::Element& widget, const PressLook& look = {})
        : _widget(widget), _look(look), _tweens(widget), _others(widget) {}
    ~PressHandler() override { EndHold(); }

    bool IsEnabled = true;
    Callback OnClick, OnDisabledClick, OnHold;
    // Before the look's tweens.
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
    bool _clicksLater = false;   // once the tweens have ended
    Animation _tweens, _others;  // the latter aren't waited for
};

}  // namespace ui
