/*
 * Pins down the fixed-point arithmetic, mostly in raw bits, where one unit is 1/65536. Sines over
 * many angles and the rotation are compared within a tolerance instead.
 */
#include "base/FP.h"

#include <gtest/gtest.h>

#include <cmath>

namespace base {
namespace {

TEST(FP, RoundsProductsAndTruncatesQuotients) {
    const FP third = FP(1) / 3;
    EXPECT_EQ(third.Raw(), 21845);
    EXPECT_EQ((FP(-1) / 3).Raw(), -21845);
    EXPECT_EQ((third * third).Raw(), 7282);                      // 7281.67
    EXPECT_EQ((FP::FromRaw(-1) * FP::FromRaw(32768)).Raw(), 0);  // halves are rounded up
    EXPECT_EQ(FP(7) / 0, 0);
    EXPECT_EQ(FP(7) % 0, 7);
    EXPECT_EQ(FP(-7) % 4, -3);
    // The same remainder on plain `int64_t` values would overflow, so the operator handles -1
    // separately.
    EXPECT_EQ(FP::FromRaw(INT64_MIN) % FP::FromRaw(-1), 0);
}

TEST(FP, KeepsTextExact) {
    EXPECT_EQ((-0.5_fp).ToString(), "-0.5");
    EXPECT_EQ((0.1_fp).ToString(), "0.1");
    // Covers every possible fraction. `FromDouble` truncates, so a text even slightly too small
    // would come back one unit lower.
    for (int64_t raw = 0; raw < 65536; ++raw) {
        const FP value = FP::FromRaw(raw);
        ASSERT_EQ(FP::FromDouble(std::stod(value.ToString())), value) << value.ToString();
    }
}

TEST(FP, RootsAndAnglesAreAccurateToTheLastBits) {
    for (const int64_t raw : {int64_t{1}, int64_t{65536}, int64_t{131072}, int64_t{1} << 40}) {
        // The raw root is the square root of the raw number times 2^16, rounded down.
        EXPECT_EQ(Sqrt(FP::FromRaw(raw)).Raw(), std::floor(std::sqrt(raw * 65536.0)));
    }
    EXPECT_EQ(SinDegrees(45).Raw(), 46341);
    EXPECT_EQ(SinDegrees(90), 1);
    EXPECT_EQ(CosDegrees(90), 0);
    // Steps of 7 degrees over four turns reach all quadrants, with negative angles too.
    for (int degrees = -720; degrees <= 720; degrees += 7) {
        EXPECT_NEAR(SinDegrees(degrees).ToDouble(), std::sin(degrees * M_PI / 180), 1.0 / 65536);
    }
}

TEST(FPQuaternion, TurnsForwardToTheRight) {
    const FPVector3 right = FPQuaternion::Euler({0, 90, 0}) * FPVector3{0, 0, 1};
    EXPECT_NEAR(right.X.ToDouble(), 1, 1e-4);
    EXPECT_NEAR(right.Z.ToDouble(), 0, 1e-4);
}

TEST(FPAnimationCurve, InterpolatesBetweenKeysAndIsConstantOutside) {
    const FPAnimationCurve line{{{0, 1, 2, 2}, {2, 5, 2, 2}}};
    const std::pair<FP, FP> cases[] = {{-1, 1}, {0, 1}, {0.5_fp, 2}, {1, 3}, {2, 5}, {9, 5}};
    for (const auto& [time, value] : cases) EXPECT_EQ(line.Evaluate(time), value);
    EXPECT_EQ(FPAnimationCurve().Evaluate(1), 0);
}

}  // namespace
}  // namespace base
