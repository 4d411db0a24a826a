#include "base/PortableMath.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <cstdint>
#include <limits>

namespace base::PortableMath {
namespace {

constexpr float inf = std::numeric_limits<float>::infinity();

TEST(PortableMath, MatchesExactValues) {
    uint32_t checksum = 0;
    const auto expectNear = [&](float value, double truth) {
        const auto nearest = static_cast<float>(truth);
        EXPECT_LE(std::abs(value - nearest), std::abs(nearest) * 0x1p-23f) << truth;
        checksum = checksum * 31 + std::bit_cast<uint32_t>(value);
    };
    for (float x = 1e-30f; x < 1e30f; x *= 1.7f) {
        expectNear(Log(x), std::log(static_cast<double>(x)));
        expectNear(Log10(x), std::log10(static_cast<double>(x)));
        for (float y = -1.2f; y < 1.2f; y += 0.13f) {
            expectNear(Pow(x, y), std::pow(static_cast<double>(x), static_cast<double>(y)));
        }
    }
    // If this differs on some device, fights have different results there.
    EXPECT_EQ(checksum, 1760732140u);
}

TEST(PortableMath, IntegerResultsAreExact) {
    float power = 1;
    for (int i = 0; i < 10; ++i, power *= 5) {
        EXPECT_EQ(Pow(5, static_cast<float>(i)), power);
        EXPECT_EQ(Pow(-5, static_cast<float>(i)), i % 2 ? -power : power);
    }
    for (int i = 0; i < 11; ++i) {
        EXPECT_EQ(Log10(Pow(10, static_cast<float>(i))), static_cast<float>(i));
    }
}

TEST(PortableMath, HandlesZeroInfinityAndNegativeArguments) {
    EXPECT_EQ(Pow(0, 0), 1);
    EXPECT_EQ(Pow(0, -1), inf);
    EXPECT_EQ(Pow(10, 1e30f), inf);
    EXPECT_EQ(Pow(10, -1e30f), 0);
    EXPECT_TRUE(std::isnan(Pow(-2, 0.5f)));
    EXPECT_EQ(Log(0), -inf);
    EXPECT_TRUE(std::isnan(Log10(-1)));
}

}  // namespace
}  // namespace base::PortableMath
