/*
 * Moves a node by one unit per step and checks which points its trail keeps, and that the band
 * vanishes once it no longer emits.
 */
#include "engine/graphics/TrailRenderer.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace engine {
namespace {

TEST(TrailRenderer, FollowsItsNodeAndFades) {
    World world;
    world.CreateScene("scene");
    world.Clock.fixedDelta = 0.1f;
    Node& node = Node::Create("blade");
    auto& trail = node.AddComponent<TrailRenderer>();
    trail.Lifetime = 0.25f;
    const auto& line = *node.GetComponent<LineRenderer>();
    for (int i = 0; i < 6; ++i) {
        node.SetPosition({static_cast<float>(i), 0, 0});
        world.Step();
    }
    // The points are 0, 0.1 and 0.2 seconds old; the next one, at 0.3, exceeds the lifetime of
    // 0.25.
    EXPECT_EQ(line.Points, (std::vector<Vector3>{{5, 0, 0}, {4, 0, 0}, {3, 0, 0}}));
    EXPECT_TRUE(line.ShownMesh());
    trail.Emits = false;
    world.Step();
    // The point at x = 3 has expired, and no new one was added.
    EXPECT_EQ(line.Points.size(), 2);
    for (int i = 0; i < 3; ++i) world.Step();
    EXPECT_FALSE(line.ShownMesh());
}

}  // namespace
}  // namespace engine
