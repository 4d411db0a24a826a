/*
 * Sends key and mouse events through a world and checks when an action triggers and how long it
 * stays pressed.
 */
#include "engine/input/InputActions.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "engine/core/World.h"

namespace engine {
namespace {

TEST(InputActions, FollowTheirBindingsWhileEnabled) {
    World world;
    InputActionAsset asset(R"({"maps": [{"name": "UI", "actions": [
        {"name": "Back", "bindings": ["key/escape", "mouse/right"]},
        {"name": "Jump", "bindings": ["key/j"]}]}]})",
                           world.Input);
    InputAction& back = *asset.FindMap("UI")->Find("Back");
    int performed = 0;
    const auto subscription = back.Performed().Subscribe([&] { ++performed; });

    // The action is still disabled, so this press is neither reported nor remembered as held.
    world.Input.Push(Key{.Code = 27, .Down = true});
    world.Step();
    EXPECT_EQ(performed, 0);
    asset.SetEnabled(true);
    // Button 1 has the code 1001, that of "mouse/right". No action is bound to the 'k' that
    // follows.
    world.Input.Push(MouseButton{.Button = 1, .Down = true});
    world.Input.Push(Key{.Code = 'k', .Down = true});
    world.Step();
    EXPECT_EQ(performed, 1);
    EXPECT_TRUE(back.WasTriggeredThisFrame());
    EXPECT_FALSE(asset.FindMap("UI")->Find("Jump")->IsPressed());
    world.Step();
    EXPECT_FALSE(back.WasTriggeredThisFrame());
    EXPECT_TRUE(back.IsPressed());
    // Escape goes down before the mouse button goes up, so the action is held without a gap.
    world.Input.Push(Key{.Code = 27, .Down = true});
    world.Input.Push(MouseButton{.Button = 1, .Down = false});
    world.Step();
    EXPECT_TRUE(back.IsPressed());  // the other key is still down
    world.Input.Push(Key{.Code = 27, .Down = false});
    world.Step();
    EXPECT_FALSE(back.IsPressed());
    // The name is a number, so reading it as a string raises a JSON error, which the constructor
    // turns into a `FormatError`.
    EXPECT_THROW(InputActionAsset(R"({"maps": [{"name": 1}]})", world.Input), base::FormatError);
}

}  // namespace
}  // namespace engine
