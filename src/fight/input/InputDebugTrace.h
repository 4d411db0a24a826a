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
    CancelledByUI,  ///< the finger belongs to the UI
    Keyboard
};

struct InputDebugEvent {
    double Time = 0;  ///< real time since the program started, in seconds
    InputDebugEventKind Kind{};
    simulation::InputButtons LattixBits{};  ///< the buttons that were pressed at that time
};

/// The latest input events of all fights since the program started, for developers. Main thread
/// only.
namespace InputDebugTrace {
inline constexpr int Capacity = 24;

void Record(InputDebugEventKind kind, simulation::InputButtons buttons);
/// Returns an event, where 0 is the latest one. `index` must be less than `Count`.
const InputDebugEvent& Get(int index);
int Count();
/// Increases by one with each event.
int Version();
}  // namespace InputDebugTrace

/// The last input that was read in a fight, for developers.
struct InputDebugSnapshot {
    SwipeOutput LastSwipe;
    double LastSwipeTime = 0;
    FightButtonOutput BlockOutput, AttackOutput;
    simulation::InputButtons LattixBits{};
    bool PointerOverUI = false;  ///< whether any finger belongs to the UI
    int PollFrame = 0;           ///< number of the frame in which the input was read

    /// Stores the current input and adds new events to the trace. `keys` are the buttons that are
    /// pressed on a keyboard.
    void Poll(const FightGestures::Output& fingers, simulation::InputButtons keys,
              bool isPointerOverUI);
};

}  // namespace fight
