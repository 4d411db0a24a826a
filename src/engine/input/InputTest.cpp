/*
 * Tests how input events reach their subscribers. `Push` only stores an event; `Dispatch` then
 * updates the fingers and calls the subscribers, which is why the first test finds its trace empty
 * in between. The first two tests dispatch by hand, the last one leaves it to the steps of a
 * world.
 */
#include "engine/input/Input.h"

#include <gtest/gtest.h>

#include "base/DisposableCollection.h"
#include "base/Exception.h"
#include "engine/core/World.h"
#include "engine/input/InputActions.h"

namespace engine {
namespace {

TEST(Input, FingersKeepTheirStartAndLeaveWhenLifted) {
    Input input;
    std::string trace;
    base::DisposableCollection subscriptions;
    // Makes a subscriber that logs the kind of event, the finger and its start time in whole
    // seconds, such as "down1@1 ".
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
    // Without a `Began` event the finger is unknown: it must appear neither in the trace nor among
    // the fingers.
    input.Push(Finger{.Index = 2, .Phase = TouchPhase::Moved, .Time = 2});  // never came down
    input.Push(Finger{.Index = 1, .Position = {3, 4}, .Phase = TouchPhase::Moved, .Time = 3});
    EXPECT_EQ(trace, "");
    input.Dispatch();
    ASSERT_EQ(input.Fingers().size(), 2);
    // Finger 1 comes first because it touched first, in spite of its higher index. Its position is
    // that of the last move.
    EXPECT_EQ(input.Fingers()[0].Position, Vector2(3, 4));
    input.Push(Finger{.Index = 1, .Phase = TouchPhase::Canceled, .Time = 4});
    input.Dispatch();
    // The move at 3 and the end at 4 still show the start time 1. A canceled touch is reported
    // like a lifted one.
    EXPECT_EQ(trace, "down1@1 down0@2 move1@1 up1@1 ");
    EXPECT_EQ(input.Fingers().size(), 1);
}

TEST(Input, OneSubscribersErrorHidesNothingFromTheOthers) {
    Input input;
    int heard = 0;
    // Throws while the `Ended` event is dispatched. The error must neither leave `Dispatch` nor
    // keep that event from the other subscriber, who thus hears two.
    const auto broken = input.FingerUp().Subscribe([] { throw base::ArgumentError("broken"); });
    const auto interface = input.Events().Subscribe([&] { ++heard; });
    input.Push(Finger{.Phase = TouchPhase::Began});
    input.Push(Finger{.Phase = TouchPhase::Ended});
    input.Dispatch();
    EXPECT_EQ(heard, 2);
}

TEST(Input, ActionsFollowTheirBindingsWhileEnabled) {
    World world;
    InputActionAsset asset(R"({"maps": [{"name": "UI", "actions": [
        {"name": "Back", "bindings": ["key/escape", "mouse/right"]},
        {"name": "Jump", "bindings": ["key/j"]}]}]})",
                           world.Input);
    InputAction& back = *asset.FindMap("UI")->Find("Back");
    int performed = 0;
    const auto subscription = back.Performed().Subscribe([&] { ++performed; });

    // Actions start disabled, so this press must leave no trace.
    world.Input.Push(Key{.Code = 27, .Down = true});
    world.Step();
    EXPECT_EQ(performed, 0);
    asset.SetEnabled(true);
    // Button 1 matches "mouse/right"; 'k' matches nothing, so "Jump" stays released.
    world.Input.Push(MouseButton{.Button = 1, .Down = true});
    world.Input.Push(Key{.Code = 'k', .Down = true});
    world.Step();
    EXPECT_EQ(performed, 1);
    EXPECT_TRUE(back.WasTriggeredThisFrame());
    EXPECT_FALSE(asset.FindMap("UI")->Find("Jump")->IsPressed());
    world.Step();
    EXPECT_FALSE(back.WasTriggeredThisFrame());
    EXPECT_TRUE(back.IsPressed());
    // Both keys overlap here, so the action is never released in between.
    world.Input.Push(Key{.Code = 27, .Down = true});
    world.Input.Push(MouseButton{.Button = 1, .Down = false});
    world.Step();
    EXPECT_TRUE(back.IsPressed());  // by the other key
    world.Input.Push(Key{.Code = 27, .Down = false});
    world.Step();
    EXPECT_FALSE(back.IsPressed());
    EXPECT_THROW(InputActionAsset(R"({"maps": [{"name": 1}]})", world.Input), base::FormatError);
}

}  // namespace
}  // namespace engine
