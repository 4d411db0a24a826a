/*
 * Tests how hero slots, equip badges, the power bar and the level widget behave, without comparing
 * pictures. Each test shows one widget through the fixture, changes it or taps it, lets time run
 * and then reads texts, styles or callbacks. Some also take the widget out of the interface and
 * back, to check that its state survives.
 */
#include "toolkit/controls/Label.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/heroes/HeroCardSlot.h"
#include "ui/widgets/heroes/HeroLevel.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/heroes/VSPowerBar.h"

namespace ui {
namespace {

using toolkit::Element;
using toolkit::PointerInput;

class HeroSlots : public WidgetTest {
protected:
    // Runs the application first, so that the resolved style includes changes made just before the
    // call.
    bool IsShown(const Element* part) {
        Test.Application.Run(1);
        return part->ResolvedStyle().Display == toolkit::Display::Flex;
    }
};

TEST_F(HeroSlots, ATapAddsOrRemovesAHero) {
    auto& slot = Show<HeroCardSlot>("HeroCardSlot");
    slot.SlotIndex = 2;
    std::string asked;
    // The callbacks append to the text, so a tap that is reported twice gives "add 2add 2" and
    // fails the comparison.
    slot.OnEmptySlotSelected = [&](int index) { asked += "add " + std::to_string(index); };
    slot.OnMinusButtonSelected = [&](int index) { asked += "remove " + std::to_string(index); };
    slot.OnDetailsSelected = [&](int index) { asked += "details " + std::to_string(index); };
    // Presses the middle of the slot for the given time and returns what was asked for. A press of
    // 0.1 seconds counts as a tap, one of 1.2 seconds asks for the details.
    const auto press = [&](float seconds) {
        asked.clear();
        const toolkit::Vector2 on = slot.WorldBound().Center();
        Pointer(PointerInput::Down, on);
        Test.RunSeconds(seconds);
        Pointer(PointerInput::Up, on);
        Test.RunSeconds(0.5f);
        return asked;
    };
    EXPECT_EQ(press(0.1f), "add 2");
    slot.ShowSwap();
    Test.RunSeconds(0.5f);
    EXPECT_EQ(slot.Q("swap-icon")->ResolvedStyle().Opacity, 0) << "there is nothing to swap";
    slot.SetHeroCardData(MakeHero("aska"));
    Test.RunSeconds(0.5f);
    EXPECT_EQ(press(0.1f), "remove 2");
    EXPECT_EQ(press(1.2f), "details 2");
    LeaveAndComeBack();
    EXPECT_EQ(slot.HeroId(), "aska");
    // A second subscription left over from coming back would show up here as a repeated text.
    EXPECT_EQ(press(0.1f), "remove 2");
    slot.ClearSlot();
    Test.RunSeconds(0.5f);
    EXPECT_EQ(press(0.1f), "add 2");
}

TEST_F(HeroSlots, AnEquipBadgeEndsInItsLatestState) {
    auto& badge = Show<EquipBadge>("EquipBadge");
    const auto size = [&] { return badge.TransformScale().x; };
    EXPECT_EQ(size(), 0);
    badge.Show();
    // Leaves while the badge is still growing; on return it must have its full size and not the
    // size at the interruption.
    Test.RunSeconds(0.05f);
    LeaveAndComeBack();
    EXPECT_EQ(size(), 1);
    badge.SetHeroIcon("torv_base_portrait");
    badge.SetType(EquipBadgeStyle::Equipped);
    EXPECT_TRUE(IsShown(badge.Q("icon-hero")));
    badge.Hide(true);
    LeaveAndComeBack();
    EXPECT_EQ(size(), 0);
}

TEST_F(HeroSlots, ThePowerBarsMarkerMovesWithTheRatio) {
    auto& bar = Show<VSPowerBar>("VSPowerBar");
    // The last number is the marker's distance from the left in percent: 300 of 400 is a share of
    // 0.75, which gives 25. Two teams without power meet in the middle.
    const std::tuple<int, int, float> cases[] = {
        {300, 100, 25}, {100, 100, 50}, {0, 7, 100}, {0, 0, 50}};
    for (const auto& [left, right, at] : cases) {
        bar.SetPowerBar(left, right);
        // Longer than the marker's animation of 0.75 seconds, so the final position is read.
        Test.RunSeconds(1);
        EXPECT_NEAR(bar.Q("nub")->InlineStyle().Left().Value, at, 0.01f) << left << " " << right;
    }
    // A text that isn't a number gives a null sequence.
    EXPECT_FALSE(bar.SetPowerBar("x", "5"));
}

TEST_F(HeroSlots, ALevelShowsItsMaximum) {
    auto& level = Show<HeroLevelWithDetails>("HeroLevelWithDetails");
    level.SetData(12, 3);
    level.SetMaxLevel(20);
    const auto text = [&](const char* label) { return level.Q<toolkit::Label>(label)->Text(); };
    EXPECT_EQ(text("hero-level__rank-label") + ", " + text("hero-level__progress-label"),
              "RANK 3, Level 12/20");
    EXPECT_FALSE(IsShown(level.Q("max-label")));
    level.SetCurrentLevel(20);
    EXPECT_TRUE(IsShown(level.Q("max-label")));
}

}  // namespace
}  // namespace ui
