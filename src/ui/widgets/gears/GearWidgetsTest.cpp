/*
 * Checks how the gear widgets behave when they are filled again, tapped or emptied. Each test
 * shows a widget, changes it through its public methods and reads the result from its parts, style
 * classes or callbacks. The gears come from `MakeRune`, so tag, rarity and level are known.
 */
#include "toolkit/controls/Label.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/gears/GearRow.h"
#include "ui/widgets/gears/GearSlotRow.h"
#include "ui/widgets/gears/GearSocketSlot.h"
#include "ui/widgets/gears/GearTesting.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/items/GearElement.h"

namespace ui {
namespace {

class GearWidgets : public WidgetTest {
protected:
    static std::string TextOf(toolkit::Element& element, const char* label) {
        return element.Q<toolkit::Label>(label)->Text();
    }
};

// The second gear differs in every respect, so anything left over from the first one would show.
TEST_F(GearWidgets, ReusingARowReplacesAllItsContent) {
    auto& row = Show<GearRow>("GearRow");
    row.SetData(
        *MakeRune("Ember", "m", Rarity::T5, 7), [] {}, false, true, true);
    EXPECT_EQ(TextOf(row, "title") + ", " + TextOf(row, "subtitle"), "EMBER, Level 7");
    EXPECT_TRUE(row.Q<GearRarityElement>()->HasClass("gear-pips--t5"));
    EXPECT_TRUE(row.Q<EquipBadge>()->IsShowing());
    row.SetData(
        *MakeRune("Plain", "t", Rarity::Unspecified), [] {}, false, false, false);
    // A gear without a rarity gets the pips of the lowest one.
    EXPECT_TRUE(row.Q<GearRarityElement>()->HasClass("gear-pips--t1"));
    EXPECT_FALSE(row.Q<EquipBadge>()->IsShowing() || row.HasClass("gear-row--selected"));
}

TEST_F(GearWidgets, ADisabledRowStaysDisabled) {
    auto& row = Show<GearRow>("GearRow");
    int pressed = 0;
    row.SetData(
        *MakeRune("Ember", "m", Rarity::T5), [&] { ++pressed; }, false, false, false);
    Tap(row);
    EXPECT_EQ(pressed, 1);
    row.SetDisabled(true);
    // The row is attached again here, which must not make it pressable. The count stays at 1 until
    // the row is enabled.
    LeaveAndComeBack();
    Tap(row);
    EXPECT_EQ(pressed, 1);
    row.SetDisabled(false);
    Tap(row);
    EXPECT_EQ(pressed, 2);
}

TEST_F(GearWidgets, ASocketShowsItsGear) {
    auto& socket = Show<GearSocketSlot>("GearSocketSlot");
    const auto shown = [&] { return socket.Q<TrovImage>("gear-slot__icon")->ImageKey(); };
    // Set to a class other than the gear's, to show that the gear's tag "m" wins and the old style
    // class goes.
    socket.SetStatClass("agility");
    socket.SetData(MakeRune("Ember", "m", Rarity::T4));
    EXPECT_EQ(shown(), "icon-gear-might-t4");
    EXPECT_TRUE(socket.HasClass("gear-slot--might") && !socket.HasClass("gear-slot--agility"));
    socket.SetData(nullptr);
    EXPECT_EQ(shown(), "");
    EXPECT_FALSE(socket.HasClass("gear-slot--equipped"));
    socket.SetData(MakeRune("Odd", "t", Rarity::T9));
    EXPECT_EQ(shown(), "") << "there is no picture of that rarity";
}

TEST_F(GearWidgets, OneRequirementIsSelected) {
    auto row = std::make_shared<GearSlotRow>();
    Panel.Root().Add(row);
    int selected = -1;
    // Slot 0 lacks two items and slot 1 is full, so `GetIsEmpty` depends on slot 0 alone.
    row->SetData({{"icon-dust", 0, 2}, {"icon-star", 3, 3}}, [&](int slot) { selected = slot; });
    Test.Application.Run(2);
    const auto isSelected = [&](int slot) {
        return row->GetGearSlot(slot)->HasClass("selected-slot");
    };
    Tap(*row->GetGearSlot(0));
    // The second tap must also deselect the first slot.
    Tap(*row->GetGearSlot(1));
    EXPECT_EQ(selected, 1);
    EXPECT_TRUE(isSelected(1) && !isSelected(0));
    EXPECT_TRUE(row->GetIsEmpty());
    // Now 2 of 2 and 3 of 3 are there, so no slot lacks anything. The new icon must also remove
    // the class of the old one.
    row->UpdateGearSlotData(0, {"icon-star", 2, 2});
    EXPECT_FALSE(row->GetIsEmpty());
    EXPECT_FALSE(row->GetGearSlot(0)->Q("icon")->HasClass("icon-dust"));
}

}  // namespace
}  // namespace ui
