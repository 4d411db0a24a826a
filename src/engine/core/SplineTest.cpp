/*
 * Evaluates an empty spline and one of three knots, and compares positions, directions and up
 * vectors with values known from the knots.
 */
#include "engine/core/Spline.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Spline, PassesThroughItsKnotsAlongTheirTangents) {
    Spline spline;
    EXPECT_EQ(spline.EvaluatePosition(0.5f), Vector3());
    spline.Knots = {
        {{0, 0, 0}, {-1, 0, 0}, {1, 0, 0}, {}},
        {{2, 2, 0}, {0, -1, 0}, {0, 1, 0}, {}},
        {{2, 5, 0}, {0, -1, 0}, {0, 1, 0}, Quaternion::AngleAxis(90, Vector3::Forward)}};
    // Time runs from 0 to 1 over the whole spline, so 0.5 falls on the second of three knots; -1
    // and 2 are clamped to the ends.
    const std::tuple<float, Vector3, Vector3> cases[] = {{-1, {0, 0, 0}, {1, 0, 0}},
                                                         {0, {0, 0, 0}, {1, 0, 0}},
                                                         {0.5f, {2, 2, 0}, {0, 1, 0}},
                                                         {2, {2, 5, 0}, {-1, 0, 0}}};
    for (const auto& [time, at, way] : cases) {
        SCOPED_TRACE(time);
        EXPECT_EQ(spline.EvaluatePosition(time), at);
        EXPECT_LT(Distance(spline.EvaluateTangent(time).Normalized(), way), 0.01f);
    }
    EXPECT_EQ(spline.EvaluateUp(0), Vector3::Up);
    // The last knot is turned by 90 degrees about the forward axis, which takes up to (-1, 0, 0).
    EXPECT_LT(Distance(spline.EvaluateUp(1), Vector3{-1, 0, 0}), 0.001f);
}

}  // namespace
}  // namespace engine
