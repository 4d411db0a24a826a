/*
 * Checks that the layer is visible just in training fights, that its panels rest while a screen or
 * an overlay covers the fight, and that the measured frame data doesn't depend on the number of
 * ticks in a frame. Visibility is read from the layer itself, whereas covering is detected through
 * a panel that counts its refreshes.
 */
#include "devtools/debuglayer/TrainingModeLayer.h"

#include <gtest/gtest.h>

#include "devtools/framedata/FrameDataTracker.h"
#include "devtools/testing/RunningFight.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace devtools {

struct Pause : ui::Screen<ui::ScreenData> {};

namespace {

/// Counts its refreshes, which stop while it is hidden.
struct Probe : DebugLayerPanel {
    // The probes share the caller's counter, so a panel that wasn't replaced would show up as
    // additional refreshes.
    explicit Probe(int& refreshes) : DebugLayerPanel("Probe"), Refreshes(refreshes) {}
    void Refresh() override { ++Refreshes; }
    int& Refreshes;
};

TEST(TrainingModeLayer, IsShownOnlyInTrainingFights) {
    ui::TestInterface test;
    const TrainingModeLayer& layer = TrainingModeLayer::Create();
    const auto isShown = [&] {
        test.Application.Run(1);
        return layer.IsVisible();
    };
    EXPECT_FALSE(isShown());
    {
        const RunningFight fight;
        EXPECT_TRUE(isShown());
    }
    EXPECT_FALSE(isShown());
    // With `false` this isn't a training fight, so the layer stays hidden although a fight is
    // running.
    const RunningFight fight(false);
    EXPECT_FALSE(isShown());
}

TEST(TrainingModeLayer, IsHiddenWhileAnOverlayCoversTheFight) {
    ui::TestInterface test({{"Pause.xml", "<ui:Document><Pause/></ui:Document>"}});
    test.Interface.Documents().Registry().Add<Pause>();
    ui::ScreenManager& screens = test.AddScreens();
    TrainingModeLayer& layer = TrainingModeLayer::Create();
    int refreshes = 0;
    for (int i = 0; i < 2; ++i) layer.AddPanel(std::make_shared<Probe>(refreshes), {0.5f, 0.5f});
    const RunningFight fight;
    // Waits a second for screens to finish opening or closing, and only then counts the refreshes
    // in two frames. A single panel adds at most one per frame, so more than two would come from a
    // second panel.
    const auto isSeen = [&] {
        test.RunSeconds(1);
        refreshes = 0;
        test.Application.Run(2);
        EXPECT_LE(refreshes, 2);  // the second panel has replaced the first
        return refreshes > 0;
    };
    EXPECT_TRUE(isSeen());
    screens.ShowOverlay<Pause>(std::make_shared<ui::ScreenData>());
    EXPECT_FALSE(isSeen());
    screens.CloseOverlay<Pause>();
    EXPECT_TRUE(isSeen());
    // This time the current screen covers the fight and not an overlay, which is the other half of
    // the layer's condition.
    screens.ShowScreen<Pause>(std::make_shared<ui::ScreenData>());
    EXPECT_FALSE(isSeen());
}

// A slow device runs several ticks in each frame.
TEST(TrainingModeLayer, CountsEveryTickEvenIfAFrameHasSeveral) {
    // Plays 3000 ticks in frames of the given size and notes the left side's advantage after every
    // 60 ticks. Both 1 and 4 divide 60, so each run takes its 50 samples at the same ticks and the
    // results can be compared.
    const auto measure = [](int ticksOfAFrame) {
        ui::TestInterface test;
        TrainingModeLayer::Create();
        FrameDataTracker& tracker = FrameDataTracker::Instance();
        // Both runs use the same tracker, so the second must not start with the values of the
        // first.
        tracker.Reset();
        RunningFight fight;
        std::vector<std::optional<int>> advantages;
        for (int tick = ticksOfAFrame; tick <= 3000; tick += ticksOfAFrame) {
            fight.Step(ticksOfAFrame);
            test.Application.Run(1);
            if (tick % 60 == 0) advantages.push_back(tracker.Left().LastMeasuredAdvantage);
        }
        return advantages;
    };
    EXPECT_EQ(measure(1), measure(4));
}

}  // namespace
}  // namespace devtools
