/*
 * Runs two stage components through simulated time and checks what they do to nodes and elements.
 * The cube test measures angles between two moments, so it depends on the durations in the
 * animator's stop sequence.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/frontstage/PreVizParallaxer.h"
#include "ui/frontstage/SummonBackgroundAnimator.h"

namespace ui {
namespace {

TEST(SummonBackgroundAnimator, ACubeSpinsBeforeItRestsUpright) {
    TestInterface test;
    engine::Node& cube = engine::Node::Create("Cube");
    engine::Node& node = engine::Node::Create("Stage");
    // The references are set while the node is inactive, so the stage starts with its cube in
    // place.
    node.SetActive(false);
    auto& stage = node.AddComponent<SummonBackgroundAnimator>();
    stage.CubeSingle = {.Shown = cube.AddComponent<engine::MeshRenderer>(),
                        .SpinSpeed = {0, 100, 0}};
    node.SetActive(true);
    const auto turned = [&](float seconds) {
        const engine::Quaternion from = cube.LocalRotation();
        test.RunSeconds(seconds);
        return engine::Angle(from, cube.LocalRotation());
    };
    // About 25 degrees: a quarter of a second at 100 degrees per second.
    const float usual = turned(0.25f);
    // The second round shows that `ResetCubes` makes another stop possible.
    for (int i = 0; i < 2; ++i) {
        stage.AnimateCubeStop(false);
        EXPECT_GT(turned(0.25f), usual * 1.5f);
        stage.AnimateCubeStop(false);  // has no effect, since the cube is already stopping
        // Together with the 0.25 s above this makes 1.35 s, just more than the 0.4 s of whirling
        // and 0.85 s of turning upright.
        test.RunSeconds(1.1f);
        EXPECT_LT(engine::Angle(cube.LocalRotation(), {}), 1);
        EXPECT_LT(turned(0.5f), 1);
        stage.ResetCubes();
        EXPECT_NEAR(turned(0.25f), usual, 1);
    }
}

TEST(PreVizParallaxer, TiltingTheDeviceMovesDeeperElementsFurther) {
    TestInterface test;
    auto& gravity = engine::World::Current().Input.Gravity;
    gravity = {{0, -1, 0}};
    engine::Node::Create("Tilt").AddComponent<PreVizParallaxer>();
    auto& content = PreVizParallaxer::Instance()->Content;
    const toolkit::ElementPtr elements[] = {std::make_shared<toolkit::Element>(),
                                            std::make_shared<toolkit::Element>()};
    // The items differ only in this number, so it alone accounts for the different shifts.
    for (int i = 0; i < 2; ++i) content.AddItem({elements[i], static_cast<float>(i)});
    gravity = {{0.5f, -1, 0}};
    test.RunSeconds(0.1f);
    EXPECT_EQ(elements[0]->TransformPosition().x, 0.5f);
    EXPECT_EQ(elements[1]->TransformPosition().x, 1.5f);
}

}  // namespace
}  // namespace ui
