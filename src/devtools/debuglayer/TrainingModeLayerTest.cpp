#include "devtools/debuglayer/TrainingModeLayer.h"

#include <gtest/gtest.h>

#include "devtools/testing/RunningFight.h"
#include "ui/foundation/InterfaceTesting.h"

namespace devtools {
namespace {

TEST(TrainingModeLayer, LiesOverTrainingFightsOnly) {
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
    const RunningFight fight(false);
    EXPECT_FALSE(isShown());
}

}  // namespace
}  // namespace devtools
