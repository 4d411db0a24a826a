/*
 * Builds matrices from known parts, decomposes them and compares what is found, which differs from
 * the input where the scale has negative axes.
 */
#include "engine/math/Matrix4x4Extension.h"

#include <gtest/gtest.h>

namespace engine::Matrix4x4Extension {
namespace {

TEST(Matrix4x4Extension, DecomposesTheResultOfTRS) {
    const Quaternion turned = Quaternion::Euler(10, 200, 30);
    const Quaternion halfAboutX = Quaternion::AngleAxis(180, Vector3::Right);
    // Two negative axes don't mirror but equal a half turn, so (2, -3, -4) is found as (2, 3, 4)
    // with a turn about x. One negative axis leaves all three negative.
    const struct {
        Quaternion Rotation;
        Vector3 Scale;
        Quaternion FoundRotation;
        Vector3 FoundScale;
    } cases[] = {
        {{}, {2, 3, 4}, {}, {2, 3, 4}},
        {turned, Vector3::One, turned, Vector3::One},
        {turned, {2, 0.5f, 1}, turned, {2, 0.5f, 1}},
        {{}, {-2, 3, 4}, halfAboutX, {-2, -3, -4}},
        {turned, {-2, 3, 4}, turned * halfAboutX, {-2, -3, -4}},
        {{}, {2, -3, -4}, halfAboutX, {2, 3, 4}},
    };
    for (const auto& [rotation, scale, foundRotation, foundScale] : cases) {
        const Matrix4x4 m = Matrix4x4::TRS({5, 6, 7}, rotation, scale);
        const TRS parts = Decompose(m);
        EXPECT_EQ(parts.Translation, Vector3(5, 6, 7));
        EXPECT_EQ(parts.Rotation, foundRotation);
        EXPECT_EQ(parts.Scale, foundScale);
    }
}

}  // namespace
}  // namespace engine::Matrix4x4Extension
