/*
 * Simulates a device whose drawing time depends on the resolution, feeds the times to
 * `DynamicResolution` and checks which scale it settles on.
 */
#include "engine/graphics/DynamicResolution.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

namespace engine {
namespace {

TEST(DynamicResolution, FollowsTheSpeedOfTheDevice) {
    DynamicResolution resolution;
    float scale = 1;
    double shortest = 0;  // how long a frame takes at any resolution
    int raised = 0;
    // Returns the scale of most frames.
    const auto run = [&](int frames, double millisecondsAtFullScale, int frameRate) {
        std::map<int, float> scales;  // by number of frames
        std::map<float, int> counts;
        for (int i = 0; i < frames; ++i) {
            const float before = scale;
            // The time follows the number of pixels: 100 ms at full scale are 25 ms at 0.5, which
            // is still late at 60 frames per second.
            const double drawing = std::max(millisecondsAtFullScale * before * before, shortest);
            // At most two of 30 successive frames are slow, too few to stop a round from counting
            // as fast.
            const double slow = i % 25 == 0 ? 300 : 0;  // a frame that loads something
            scale = resolution.Step((drawing + slow) / 1000, frameRate);
            if (scale > before) ++raised;
            // The highest count is the last key, so the map's last entry is the most frequent
            // scale.
            scales[++counts[scale]] = scale;
        }
        return scales.rbegin()->second;
    };
    EXPECT_EQ(run(600, 15, 60), 1) << "fast enough";
    EXPECT_EQ(run(600, 100, 60), 0.5f) << "the lowest resolution, even if frames are still late";
    EXPECT_EQ(run(1800, 30, 60), 0.75f) << "the full resolution would be too slow";
    EXPECT_EQ(run(1, 30, 30), 0.75f) << "a new frame rate starts with the last resolution";
    EXPECT_EQ(run(900, 20, 30), 1) << "enough time for this frame rate";
    EXPECT_EQ(run(1, 30, 60), 0.75f) << "each frame rate has its own resolution";
    raised = 0;
    // These are 1200 rounds of 30 frames. Waits that double from 10 rounds add up to 630 after six
    // tries, and a seventh would need 640 more.
    run(36'000, 30, 60);
    EXPECT_LT(raised, 7) << "a resolution that is too high is tried less and less often";
    resolution = {};
    shortest = 1000. / 60;
    EXPECT_EQ(run(600, 100, 60), 0.5f);
    EXPECT_EQ(run(1800, 8, 60), 1) << "even if vertical sync hides how fast the device is";
}

}  // namespace
}  // namespace engine
