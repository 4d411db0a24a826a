/*
 * Checks that mirroring by the node and mirroring by the bones cancel each other out.
 */
#include "engine/graphics/SkinnedMeshRenderer.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace engine {
namespace {

TEST(SkinnedMeshRenderer, IsMirroredIfEitherItsNodeOrItsBonesAre) {
    const World world;
    auto& renderer = Node::Create().AddComponent<SkinnedMeshRenderer>();
    const Vector3 mirror{-1, 1, 1};
    // The scale of the node, the scale of the bone, and the expected result.
    const std::tuple<Vector3, Vector3, bool> cases[] = {{Vector3::One, Vector3::One, false},
                                                        {mirror, Vector3::One, true},
                                                        {Vector3::One, mirror, true},
                                                        {mirror, mirror, false}};
    // All cases share one renderer, so each sets both scales again and leaves nothing over from
    // the previous one.
    for (const auto& [node, bone, isMirrored] : cases) {
        renderer.SceneNode().SetLocalScale(node);
        renderer.Bones = {Matrix4x4::Scale(bone)};
        EXPECT_EQ(renderer.IsMirrored(), isMirrored);
    }
}

}  // namespace
}  // namespace engine
