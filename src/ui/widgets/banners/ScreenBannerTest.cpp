/*
 * Shows a title banner, replaces it with a rank-up banner while it is open, closes that with its
 * button and shows it once more. The helper returns the non-empty label texts of the first
 * overlay, joined with "|", so leftover labels of the old content would make the comparison fail.
 */
#include <gtest/gtest.h>

#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/banners/BannerContents.h"

namespace ui {
namespace {

TEST(ScreenBanners, ReplaceTheirContentAndCloseWithIt) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    const auto show = [&](const ScreenDataPtr& data) {
        screens.ShowOverlay<ScreenBanner>(data);
        test.RunSeconds(2);
        std::string text;
        for (const auto* const label : screens.OverlayScreens().at(0)->All<toolkit::Label>()) {
            text += label->Text().empty() ? "" : label->Text() + "|";
        }
        return text;
    };
    const auto rank = std::make_shared<RankUpBannerData>();
    rank->NewRank = 3;
    rank->LevelCap = 50;
    EXPECT_EQ(show(std::make_shared<TitleBannerScreenData>("Premium")), "Premium|");
    for (int i = 0; i < 2; ++i) {  // first in place of an open banner, then newly opened
        EXPECT_EQ(show(rank), "RANK UP|Rank 0|Rank 3|Max Level Cap increased to 50|CONTINUE|");
        // A replacement must reuse the open overlay, not stack a second one.
        ASSERT_EQ(screens.OverlayScreens().size(), 1u);
        auto* const go = screens.OverlayScreens()[0]->Q<StandardButton>();
        // No time is run between the two clicks.
        for (int tap = 0; tap < 2; ++tap) go->Send(toolkit::ClickEvent());
        test.RunSeconds(2);
        EXPECT_TRUE(screens.OverlayScreens().empty());
    }
}

}  // namespace
}  // namespace ui
