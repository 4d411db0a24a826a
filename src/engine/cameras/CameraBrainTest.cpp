/*
 * Steps a world in frames of 0.1 s and reads the blend between two virtual cameras from the lens's
 * x coordinate.
 */
#include "engine/cameras/CameraBrain.h"

#include <gtest/gtest.h>

#include "engine/Components.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"

namespace engine {
namespace {

TEST(CameraBrain, BlendsToTheCameraWithTheHighestPriorityAndBack) {
    World world;
    StepComponents(world.Loop);
    world.Clock.fixedDelta = 0.1f;
    Node& lens = Node::Create("Lens");
    lens.AddComponent<Camera>();
    lens.AddComponent<CameraBrain>();
    const auto add = [](Vector3 at, int priority, float blendTime) -> Node& {
        Node& node = Node::Create("Virtual");
        node.SetPosition(at);
        auto& camera = node.AddComponent<VirtualCamera>();
        camera.Priority = priority;
        camera.BlendTime = blendTime;
        return node;
    };
    const auto after = [&](int frames) {
        for (; frames > 0; --frames) world.Step();
        return lens.Position().x;
    };
    add({1, 0, 0}, 10, 5);
    EXPECT_FLOAT_EQ(after(1), 1);
    Node& close = add({3, 0, 0}, 20, 0.4f);
    // Two of the four blend frames give a share of 0.5, which the easing leaves at 0.5: halfway
    // between 1 and 3.
    EXPECT_FLOAT_EQ(after(2), 2);
    EXPECT_FLOAT_EQ(after(3), 3);
    close.SetActive(false);
    // The way back takes the 0.4 s of the camera that leaves. With the other one's 5 s, the lens
    // would hardly have moved yet.
    EXPECT_FLOAT_EQ(after(2), 2);
    EXPECT_FLOAT_EQ(after(3), 1);
}

}  // namespace
}  // namespace engine
