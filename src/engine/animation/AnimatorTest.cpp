/*
 * Steps a real world and reads the position of a child node to check how `NodeAnimator` samples,
 * blends and overlays clips. The expectations build on each other, since the animator keeps its
 * layers between them.
 */
#include <gtest/gtest.h>

#include "engine/Components.h"
#include "engine/animation/NodeAnimator.h"
#include "engine/core/World.h"

namespace engine {
namespace {

AnimationClip::Track Slide(const char* path, float from, float to) {
    return {path,
            {{.Position = {from, 0, 0}, .Ease = Ease::Linear},
             {.Time = 2, .Position = {to, 0, 0}, .Ease = Ease::Linear}}};
}

TEST(NodeAnimator, CombinesStatesBlendsAndOverlaidClips) {
    World world;
    StepComponents(world.Loop);
    Node& root = Node::Create("Door");
    Node& wing = Node::Create("Wing", &root);
    AnimationClip open, shut, knock;
    open.SetName("open");
    open.Tracks = {Slide("Wing", 0, 10)};
    shut.SetName("shut");
    shut.Tracks = {Slide("Wing", -10, -20)};
    knock.SetName("knock");
    // The second track names a node that doesn't exist and must be skipped.
    knock.Tracks = {Slide("Wing", 100, 200), Slide("Missing", 0, 1)};
    auto& animator = root.AddComponent<NodeAnimator>();
    animator.Clips = {open, shut, knock};
    EXPECT_EQ(animator.LengthOf("open"), 2);
    EXPECT_EQ(animator.LengthOf("none"), 0);

    const auto place = [&] {
        world.Step();
        return wing.LocalPosition().x;
    };
    animator.Play("open", 1);
    // Halfway through the 2 seconds from 0 to 10.
    EXPECT_FLOAT_EQ(place(), 5);
    EXPECT_FLOAT_EQ(place(), 5);  // clips don't advance by themselves
    animator.Play("open", 5);
    // A time after the last key holds that key.
    EXPECT_FLOAT_EQ(place(), 10);
    animator.Blend("open", 2, "shut", 0, 0.25f);
    // `shut` starts at -10 and `open` ends at 10: -10 * 0.25 + 10 * 0.75 = 5.
    EXPECT_FLOAT_EQ(place(), 5);

    const auto first = animator.AddClip("knock"), second = animator.AddClip("open");
    animator.SetClipTime(first, 1);
    // The newer clip, `open` at time 0, hides `knock`.
    EXPECT_FLOAT_EQ(place(), 0);
    animator.RemoveClip(second);
    EXPECT_FLOAT_EQ(place(), 150);
    animator.RemoveClip(first);
    // The blend was kept beneath the clips and shows again.
    EXPECT_FLOAT_EQ(place(), 5);
}

}  // namespace
}  // namespace engine
