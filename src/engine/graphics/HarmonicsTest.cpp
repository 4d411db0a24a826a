/*
 * Checks that a directional light gives its full strength to a normal that faces it and little to
 * others, and that ambient light adds to it.
 */
#include "engine/graphics/Harmonics.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Harmonics, ADirectionalLightIlluminatesTheSideThatFacesIt) {
    for (const Vector3 sun : {Vector3::Up, Vector3::Right, Vector3(1, 1, -1).Normalized()}) {
        Harmonics light;
        light.AddDirectional(sun, {0.5f, 1, 0, 1});
        EXPECT_NEAR(light.Evaluate(sun).g, 1, 1e-4f);
        EXPECT_NEAR(light.Evaluate(sun).r, 0.5f, 1e-4f);
        // The series leaves 1/17, about 0.059, on the far side.
        EXPECT_LT(light.Evaluate(-sun).g, 0.07f);
        const Vector3 beside = Cross(sun, {0.3f, 0.2f, 0.7f}).Normalized();
        // Perpendicular normals get 1.5/17, about 0.088.
        EXPECT_LT(light.Evaluate(beside).g, 0.15f);
        light.AddAmbient({0.25f, 0.25f, 0.25f, 1});
        EXPECT_NEAR(light.Evaluate(sun).g, 1.25f, 1e-4f);
    }
}

}  // namespace
}  // namespace engine
