/*
 * Checks that `Input` holds pushed touches back until `Dispatch()` and then reports them in the
 * order in which they were pushed. Subscribers write into a trace or a counter, which is compared
 * after dispatching. The list of current fingers is checked alongside.
 */
#include "engine/core/Input.h"

#include <gtest/gtest.h>

#include "base/DisposableCollection.h"
#include "base/Exception.h"

namespace engine {
namespace {

TEST(Input, FingersKeepTheirStartTimeUntilLifted) {
    Input input;
    std::string trace;
    base::DisposableCollection subscriptions;
    const auto write = [&](const char* what) {
        return [&trace, what](const Finger& f) {
            trace += what + std::to_string(f.Index) + "@" +
                     std::to_string(static_cast<int>(f.StartTime)) + " ";
        };
    };
    subscriptions.Add(input.FingerDown().Subscribe(write("down")));
    subscriptions.Add(input.FingerMove().Subscribe(write("move")));
    subscriptions.Add(input.FingerUp().Subscribe(write("up")));
    input.Push(Finger{.Index = 1, .Phase = TouchPhase::Began, .Time = 1});
    input.Push(Finger{.Index = 0, .Phase = TouchPhase::Began, .Time = 2});
    // This finger is unknown, because it had no `Began`.
    input.Push(Finger{.Index = 2, .Phase = TouchPhase::Moved, .Time = 2});
    input.Push(Finger{.Index = 1, .Position = {3, 4}, .Phase = TouchPhase::Moved, .Time = 3});
    EXPECT_EQ(trace, "");
    input.Dispatch();
    ASSERT_EQ(input.Fingers().size(), 2);
    // Finger 1 comes first because the list follows the order of touching down, not the index.
    EXPECT_EQ(input.Fingers()[0].Position, Vector2(3, 4));
    input.Push(Finger{.Index = 1, .Phase = TouchPhase::Canceled, .Time = 4});
    input.Dispatch();
    // The move at time 3 and the cancellation at time 4 both carry the start time 1. A canceled
    // finger is reported as up, and the unknown finger 2 leaves no entry.
    EXPECT_EQ(trace, "down1@1 down0@2 move1@1 up1@1 ");
    EXPECT_EQ(input.Fingers().size(), 1);
}

TEST(Input, ASubscribersErrorDoesNotAffectTheOthers) {
    Input input;
    int heard = 0;
    const auto broken = input.FingerUp().Subscribe([] { throw base::ArgumentError("broken"); });
    const auto interface = input.Events().Subscribe([&] { ++heard; });
    input.Push(Finger{.Phase = TouchPhase::Began});
    input.Push(Finger{.Phase = TouchPhase::Ended});
    input.Dispatch();
    // `Began` and `Ended` count one event each, although the `FingerUp` subscriber throws on the
    // latter.
    EXPECT_EQ(heard, 2);
}

}  // namespace
}  // namespace engine
