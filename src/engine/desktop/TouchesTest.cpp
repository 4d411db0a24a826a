/*
 * Pushes a series of touches and compares the resulting finger events with a trace of phase, index
 * and x coordinate.
 */
#include "engine/desktop/Touches.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Touches, EndWhenTheWindowLosesFocus) {
    Input input;
    Touches touches(input);
    std::string trace;
    const auto events = input.Events().Subscribe([&](const Input::Event& event) {
        const auto& finger = std::get<Finger>(event);
        // The phase's numeric value selects the name, so the order must match TouchPhase.
        constexpr const char* Phases[] = {"none", "down", "move", "up", "cancel"};
        trace += Phases[static_cast<int>(finger.Phase)] + std::to_string(finger.Index) + "@" +
                 std::to_string(static_cast<int>(finger.Position.x)) + " ";
    });
    touches.Push(70, TouchPhase::Began, {1, 0}, 0);
    touches.Push(71, TouchPhase::Began, {2, 0}, 0);
    touches.Push(71, TouchPhase::Moved, {3, 0}, 0);
    touches.Push(70, TouchPhase::Ended, {4, 0}, 0);
    // Only 71 is still down, so one cancel follows, at its last position, 3.
    touches.Cancel(0);
    touches.Push(71, TouchPhase::Moved, {5, 0}, 0);
    // Gets index 0, which is free again.
    touches.Push(72, TouchPhase::Began, {6, 0}, 0);
    touches.Push(71, TouchPhase::Ended, {7, 0}, 0);
    input.Dispatch();
    EXPECT_EQ(trace, "down0@1 down1@2 move1@3 up0@4 cancel1@3 down0@6 ");
}

}  // namespace
}  // namespace engine
