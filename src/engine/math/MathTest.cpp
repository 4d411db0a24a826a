/*
 * Checks the math library against results worked out by hand and against rules such as a round
 * trip giving back its input. The cases compare with the types' own `==`, which allows a small
 * error for vectors and rotations but none for colors. The last test covers curves and gradients.
 */
#include "engine/math/Math.h"

#include <gtest/gtest.h>

#include "engine/core/Curve.h"

namespace engine {
namespace {

TEST(Math, RotationsTurnAboutZThenXThenY) {
    const struct {
        Vector3 Degrees, Point, Expected;
    } cases[] = {
        {{0, 90, 0}, Vector3::Forward, {1, 0, 0}},
        {{90, 0, 0}, Vector3::Forward, {0, -1, 0}},
        {{0, 0, 90}, Vector3::Right, {0, 1, 0}},
        {{90, 0, 90}, Vector3::Right, {0, 0, 1}},  // z: right to up; x: up to forward
        // Turns up to forward about x, then forward to right about y.
        {{90, 90, 0}, Vector3::Up, {1, 0, 0}},
    };
    for (const auto& [degrees, point, expected] : cases) {
        EXPECT_EQ(Quaternion::Euler(degrees) * point, expected);
    }
    // The rotations are compared, not the angles, because several sets of angles can make the same
    // rotation. With x at 90, y and z even turn about the same axis.
    for (const Vector3 degrees : {Vector3{10, 20, 30}, {300, 200, 100}, {90, 40, 0}}) {
        const Quaternion q = Quaternion::Euler(degrees);
        EXPECT_EQ(Quaternion::Euler(q.EulerAngles()), q);
    }
    const Quaternion look = Quaternion::LookRotation({1, 2, 3}, {0, 1, 0});
    EXPECT_EQ(look * Vector3::Forward, Vector3(1, 2, 3).Normalized());
    // With +y as `up`, the view may pitch and turn but not roll, so its right side stays level.
    EXPECT_NEAR((look * Vector3::Right).y, 0, 1e-6f);
}

TEST(Math, AMatrixTimesItsInverseIsTheIdentity) {
    const Matrix4x4 m = Matrix4x4::TRS({1, 2, 3}, Quaternion::Euler(10, 20, 30), {1, -2, 0.5f});
    const Vector3 p{4, 5, 6};
    EXPECT_EQ(m.Inverse().MultiplyPoint(m.MultiplyPoint(p)), p);
    // View space looks along -z, so the near plane at distance 1 is z = -1 and the far one is z =
    // -10.
    const Matrix4x4 projection = Matrix4x4::Perspective(60, 2, 1, 10);
    EXPECT_NEAR(projection.MultiplyPoint({0, 0, -1}).z, -1, 1e-5f);
    EXPECT_NEAR(projection.MultiplyPoint({0, 0, -10}).z, 1, 1e-5f);
    EXPECT_EQ(projection.Inverse().MultiplyPoint(projection.MultiplyPoint({1, 2, -5})),
              Vector3(1, 2, -5));
}

TEST(Math, SmoothDampDoesNotOvershoot) {
    float value = 0, velocity = 0;
    // These 300 steps make 5 seconds, many times the smoothing time of 0.3.
    for (int i = 0; i < 300; ++i) {
        const float next = SmoothDamp(value, 10, velocity, 0.3f, 100, 1 / 60.f);
        ASSERT_GE(next, value);
        ASSERT_LE(next, 10);
        value = next;
    }
    EXPECT_NEAR(value, 10, 1e-3f);
}

TEST(Math, NoiseIsSmoothAndStaysInRange) {
    float min = 1, max = 0;
    for (float x = 0; x < 50; x += 0.05f) {
        const float value = PerlinNoise(x, x * 0.7f);
        min = std::min(min, value);
        max = std::max(max, value);
        // Points 0.01 apart may differ by 0.03, so a jump between noise cells would fail.
        EXPECT_NEAR(PerlinNoise(x + 0.01f, x * 0.7f), value, 0.03f);
    }
    EXPECT_GE(min, 0);
    EXPECT_LE(max, 1);
    for (const Vector2 axis : {Vector2{1, 0}, {0, 1}}) {
        min = 1, max = 0;
        for (float t = 0; t < 100; t += 0.05f) {
            const float value = PerlinNoise(axis.x * t, axis.y * t);
            min = std::min(min, value);
            max = std::max(max, value);
        }
        EXPECT_GT(max - min, 0.8f);
    }
}

TEST(Random, AdjacentSeedsGiveIndependentSequences) {
    float min = 1, max = 0;
    // Only the first number of each seed counts: a generator that passed the seed on nearly
    // unchanged would give 20 similar values.
    for (std::uint32_t seed = 0; seed < 20; ++seed) {
        Random::InitState(seed);
        const float value = Random::Value();
        min = std::min(min, value);
        max = std::max(max, value);
    }
    EXPECT_GT(max - min, 0.5f);
}

TEST(Curve, IsSmoothBetweenItsKeys) {
    const Curve line = Curve::Linear(0, 1, 2, 5);
    // The infinite slope holds 1 until the next key. The flat slopes after it ease from 2 to 4: a
    // quarter of the way, 3/16 - 2/64 = 0.15625 of the rise is done, which gives 2.3125.
    const Curve steps{{{0, 1, 0, INFINITY}, {1, 2, 0, 0}, {2, 4, 0, 0}}};
    const std::tuple<const Curve*, float, float> cases[] = {
        {&line, -1, 1},    {&line, 0.5f, 2},  {&line, 3, 5},
        {&steps, 0.9f, 1}, {&steps, 1.5f, 3}, {&steps, 1.25f, 2.3125f}};
    for (const auto& [curve, time, value] : cases) {
        EXPECT_FLOAT_EQ(curve->Evaluate(time), value) << time;
    }
    // Color and alpha have separate keys, so at 0.25 the color is halfway to white while alpha is
    // only 0.25.
    const Gradient gradient{{{Color::Black, 0}, {Color::White, 0.5f}}, {{0, 0}, {1, 1}}};
    EXPECT_EQ(gradient.Evaluate(0.25f), (Color{0.5f, 0.5f, 0.5f, 0.25f}));
    EXPECT_EQ(Gradient().Evaluate(0.3f), Color::White);
}

}  // namespace
}  // namespace engine
