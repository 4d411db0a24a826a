#pragma once

#include "fight/input/FightGestures.h"

namespace fight {

enum class InputDebugEventKind {
    SwipeLeft,
    SwipeRight,
    SwipeUp,
    SwipeDown,
    DoubleSwipeDown,
    Tap,
    LongPressCharge,
    BlockStart,
    BlockEnd,
    CancelledByUI,  ///< the interface took the finger
    Keyboard
};

struct InputDebugEvent {
    double Time = 0;  ///< real time since the program started, in seconds
    InputDebugEventKind Kind{};
    simulation::InputButtons LattixBits{};  ///< the buttons that were down then
};

/// The latest things that players did in this program's fights, for developers. Main thread.
namespace InputDebugTrace {
inline constexpr int Capacity = 24;

void Record(InputDebugEventKind kind, simulation::InputButtons buttons);
/// 0 is the newest one. The caller stays below `Count`.
const InputDebugEvent& Get(int index);
int Count();
/// Grows by one with each event.
int Version();
}  // namespace InputDebugTrace

/// A fight's input when it was read last, for developers.
struct InputDebugSnapshot {
    SwipeOutput LastSwipe;
    double LastSwipeTime = 0;
    FightButtonOutput BlockOutput, AttackOutput;
    simulation::InputButtons LattixBits{};
    bool PointerOverUI = false;  ///< there is a finger that isn't the fight's
    int PollFrame = 0;           ///< as the clock counts them

    /// Takes over what was read, and tells the trace what is new. `keys` are pressed on a keyboard.
    void Poll(const FightGestures::Output& fingers, simulation::InputButtons keys,
              bool isPointerOverUI);
};

}  // namespace fight
