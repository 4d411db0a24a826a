/*
 * Records what changed in the input from one poll to the next. `InputDebugSnapshot::Poll` compares
 * the current buttons with those it stored last time and passes each change to `Record`, which
 * writes to a ring buffer shared by the whole program. Readers can compare `Version` values to
 * find out how many events are new.
 */
#include "fight/input/InputDebugTrace.h"

#include "engine/core/World.h"

namespace fight {

using simulation::InputButtons;

namespace {

struct {
    std::array<InputDebugEvent, InputDebugTrace::Capacity> Events;
    int Version = 0;
} trace;

}  // namespace

namespace InputDebugTrace {

void Record(InputDebugEventKind kind, InputButtons buttons) {
    trace.Events[trace.Version++ % Capacity] = {engine::Time().realtime, kind, buttons};
}

// With a version of 26, index 0 is slot 25 % 24 = 1, and index 23 is slot 2, the oldest one left.
const InputDebugEvent& Get(int index) {
    return trace.Events[(trace.Version - 1 - index) % Capacity];
}

int Count() { return std::min(trace.Version, Capacity); }

int Version() { return trace.Version; }

}  // namespace InputDebugTrace

void InputDebugSnapshot::Poll(const FightGestures::Output& fingers, InputButtons keys,
                              bool isPointerOverUI) {
    using enum InputDebugEventKind;
    using simulation::FlagsExtensions::ClearFlag;
    const InputButtons now = fingers.Buttons | keys;
    const auto record = [now](bool happened, InputDebugEventKind kind) {
        if (happened) InputDebugTrace::Record(kind, now);
    };
    if (fingers.Swipe.SwipeCount > 0) {
        constexpr std::array kinds{SwipeLeft, SwipeRight, SwipeUp, SwipeDown};
        LastSwipe = fingers.Swipe;
        LastSwipeTime = engine::Time().realtime;
        // The order of `kinds` has to match the values of `SwipeDirection`, which serve as the
        // index.
        record(true, LastSwipe.SwipeCount > 1 ? DoubleSwipeDown
                                              : kinds.at(static_cast<int>(LastSwipe.Direction)));
    }
    // Both comparisons need the buttons of the previous poll, so `LattixBits` is only overwritten
    // at the end.
    const InputButtons pressed = ClearFlag(now, LattixBits);
    const InputButtons released = ClearFlag(LattixBits, now);
    const auto has = [](InputButtons buttons, InputButtons any) {
        return (buttons & any) != InputButtons::None;
    };
    // Keys are taken out so that a key press is recorded as `Keyboard` only, not also as a touch.
    // `BlockEnd` makes no such distinction.
    const InputButtons touched = ClearFlag(pressed, keys);
    record(has(pressed, keys), Keyboard);
    record(has(touched, InputButtons::Block), BlockStart);
    record(has(released, InputButtons::Block), BlockEnd);
    record(has(touched, InputButtons::LightAttack), Tap);
    record(has(touched, InputButtons::ChargeUpAction), LongPressCharge);
    record(isPointerOverUI && !PointerOverUI, CancelledByUI);

    BlockOutput = fingers.Block;
    AttackOutput = fingers.Attack;
    LattixBits = now;
    PointerOverUI = isPointerOverUI;
    PollFrame = engine::Time().frame;
}

}  // namespace fight
