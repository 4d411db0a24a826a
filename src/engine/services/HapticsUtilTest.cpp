/*
 * Checks `HapticsUtil` by the strengths it sends to the device. The fixture makes a `Recorder` the
 * current `Haptics` and lets time pass by stepping a `World` in steps of 0.01 s. Each test then
 * compares the recorded pulses, in percent, with the expected ones.
 */
#include "engine/services/HapticsUtil.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/services/Haptics.h"

namespace engine {
namespace {

/// Records the strength of each pulse.
struct Recorder final : Haptics {
    void PlayConstant(float amplitude, float, float) override {
        Felt += std::to_string(std::lround(amplitude * 100)) + " ";
    }
    void Stop() override { Felt += "stop "; }
    // Empties the record, so the next expectation sees only what was felt since.
    std::string Take() { return std::exchange(Felt, {}); }
    std::string Felt;
};

struct HapticsUtilTest : testing::Test {
    HapticsUtilTest() {
        world.Clock.fixedDelta = 0.01f;
        Haptics::SetCurrent(recorder);
        Run(0.2f);
    }
    ~HapticsUtilTest() override {
        // Has to come before the recorder is replaced. A rumble isn't part of the fixture and
        // could otherwise last into the next test.
        HapticsUtil::EndRumble();
        Haptics::SetCurrent(nullptr);
    }
    void Run(float seconds) {
        for (int i = 0; i < std::lround(seconds * 100); ++i) world.Step();
    }
    World world;
    std::shared_ptr<Recorder> recorder = std::make_shared<Recorder>();
};

TEST_F(HapticsUtilTest, UpdatesOfARumbleAreThrottled) {
    const std::pair<float, float> values[] = {// The value, and the seconds until the next one.
                                              {0.525f, 0.01f}, {0.9f, 0.03f},  {0.53f, 0.03f},
                                              {0.6f, 0.03f},   {0.05f, 0.03f}, {NAN, 0.03f}};
    for (const auto& [value, pause] : values) {
        HapticsUtil::UpdateRumble(value);
        Run(pause);
    }
    // Three of the six updates are felt: 0.9 comes only 0.01 s after the first one and leaves no
    // trace, and NaN adds no pulse.
    EXPECT_EQ(recorder->Take(), "50 58 0 ");
    HapticsUtil::Bump(0.8f, 0.05f);
    HapticsUtil::Bump(1);  // too soon
    Run(0.03f);
    // The bump lasts 0.05 s, so this update after 0.03 s still gives 80, and the one after 0.06 s
    // gives 0.
    HapticsUtil::UpdateRumble(0);
    Run(0.03f);
    HapticsUtil::UpdateRumble(0);
    HapticsUtil::EndRumble();
    HapticsUtil::EndRumble();
    EXPECT_EQ(recorder->Take(), "80 80 0 stop ");
}

TEST_F(HapticsUtilTest, PatternsCallTheirCompletionCallbackOnce) {
    int stopped = 0;
    HapticsUtil::HapticRumbleRamp(0, 1, 0.03f, 0.05f, Ease::Linear, 0.2f, [&] { ++stopped; });
    Run(0.2f);
    const std::string ramp = recorder->Take();
    EXPECT_TRUE(ramp.ends_with("100 stop ")) << ramp;
    const auto killed =
        HapticsUtil::HapticRumbleRamp(0, 1, 1, -1, Ease::Linear, 0.2f, [&] { ++stopped; });
    Run(0.05f);
    killed->Kill();
    // Leaves time for a surplus call to show up. Of the two expected calls, one is from the
    // finished ramp and one from the killed one.
    Run(0.05f);
    EXPECT_EQ(stopped, 2);

    recorder->Take();
    const auto polled = HapticsUtil::HapticRumbleWhile([] { return 0.5f; }, 10);
    // At 10 Hz, the polls fall at 0, 0.1, 0.2 and 0.3 s, which makes four pulses before the kill.
    Run(0.35f);
    polled->Kill();
    Run(0.2f);
    EXPECT_EQ(recorder->Take(), "50 50 50 50 stop ");

    HapticsUtil::PlayPreset(HapticType::Success);
    Run(0.1f);
    EXPECT_EQ(recorder->Take(), "50 80 ");
}

}  // namespace
}  // namespace engine
