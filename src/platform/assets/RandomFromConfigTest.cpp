#include "platform/assets/RandomFromConfig.h"

#include <gtest/gtest.h>

#include <array>

#include "base/Exception.h"
#include "zek/assets/random/common/random.pb.h"

namespace platform {
namespace {

zek::assets::random::common::RandomConfig Seed(int32_t seed) {
    zek::assets::random::common::RandomConfig config;
    config.set_seed(seed);
    return config;
}

TEST(RandomFromConfig, IsDeterministic) {
    // Players must always see the same scenery, so these numbers must never change.
    RandomFromConfig random(Seed(7));
    EXPECT_EQ(random.Range(0, 1000), 76);
    EXPECT_EQ(random.Range(-5, 5), -3);
    EXPECT_FLOAT_EQ(random.Range(0.0f, 1.0f), 0.7799196f);

    RandomFromConfig one(Seed(0)), other(Seed(0));
    EXPECT_NE(one.Range(INT32_MIN, INT32_MAX), other.Range(INT32_MIN, INT32_MAX));
}

TEST(RandomFromConfig, SpreadsEvenlyWithinItsBounds) {
    RandomFromConfig random(Seed(1));
    std::array<int, 3> counts{};
    for (int i = 0; i < 30000; ++i) ++counts.at(random.Range(-1, 2) + 1);
    for (const int count : counts) EXPECT_NEAR(count, 10000, 400);

    // The range covers three quarters of all numbers. An uneven distribution would be noticeable
    // here.
    int low = 0;
    for (int i = 0; i < 30000; ++i) low += random.Range(INT32_MIN, 1 << 30) < -(1 << 30);
    EXPECT_NEAR(low, 10000, 400);

    EXPECT_EQ(random.Range(5, 5), 5);
    EXPECT_THROW(random.Range(6, 5), base::ArgumentError);
    for (int i = 0; i < 1000; ++i) {
        const float value = random.Range(2.0f, 3.0f);
        EXPECT_TRUE(value >= 2 && value <= 3.000001f) << value;
    }
}

}  // namespace
}  // namespace platform
