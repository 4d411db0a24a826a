#include "engine/graphics/DynamicResolution.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace engine {
namespace {

TEST(DynamicResolution, FollowsTheSpeedOfTheDevice) {
    DynamicResolution resolution;
    float scale = 1;
    double shortest = 0;  // how long a frame takes at any resolution
    int raised = 0;
    const auto run = [&](int frames, double millisecondsAtFullScale, int frameRate) {
        for (int i = 0; i < frames; ++i) {
            const float before = scale;
            const double drawing = std::max(millisecondsAtFullScale * before * before, shortest);
            const double slow = i % 25 == 0 ? 300 : 0;  // a frame that loads something
            scale = resolution.Step((drawing + slow) / 1000, frameRate);
            if (scale > before) ++raised;
        }
        return scale;
    };
    EXPECT_EQ(run(600, 15, 60), 1) << "fast enough";
    EXPECT_EQ(run(30, 50, 60), 0.75f);
    EXPECT_EQ(run(600, 50, 60), 0.5f) << "the lowest resolution, even if frames are still late";
    EXPECT_EQ(run(600, 30, 60), 0.5f) << "a higher resolution would be too slow again";
    EXPECT_EQ(run(1, 30, 30), 0.5f) << "a new frame rate starts with the last resolution";
    EXPECT_EQ(run(900, 20, 30), 1) << "enough time for this frame rate";
    EXPECT_EQ(run(1, 30, 60), 0.5f) << "each frame rate has its own resolution";
    EXPECT_EQ(run(900, 8, 60), 1) << "another program has ended";
    shortest = 1000. / 60;
    EXPECT_EQ(run(60, 50, 60), 0.5f);
    EXPECT_EQ(run(4000, 8, 60), 1) << "even if vertical sync hides how fast the device is";
    raised = 0;
    run(36'000, 30, 60);
    EXPECT_LT(raised, 7) << "a resolution that is too high is tried less and less often";
}

}  // namespace
}  // namespace engine
