/*
 * Checks the inventory header, footer and card by their visible state. Each behaviour test shows
 * one widget through the fixture, drives it with setters and taps, and flattens classes, label
 * texts or callback calls into short strings, so that one comparison covers several elements.
 * Items come from MakeItem, and Own changes their amount afterwards, which is how the card test
 * reaches a card that is already on screen. The last test fills a whole page and compares it with
 * a picture.
 */
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/gears/GearTesting.h"
#include "ui/widgets/inputs/FilterButtons.h"
#include "ui/widgets/inventory/InventoryFooter.h"
#include "ui/widgets/inventory/InventoryHeader.h"
#include "ui/widgets/inventory/InventoryItem.h"
#include "ui/widgets/texts/LineHeightLabel.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {
namespace {

using economy::InventoryItemState;

// Changes the amount of an item that may already be on a card. The record and the publishing
// belong together: the card test expects the new amount to appear without another
// SetDataForInventory.
void Own(InventoryItemState& item, int64_t quantity) {
    InventoryItemState::Record record;
    record.set_quantity(quantity);
    item.OnRecord(record);
    item.PublishQuantity();
}

// Builds an item in the order asset, then amount. The rarity is not a field of the asset but a
// packed presentable among its sources, and the icon also serves as the argument of the state's
// constructor.
std::shared_ptr<InventoryItemState> MakeItem(const std::string& icon, Rarity rarity,
                                             int64_t quantity) {
    const auto asset = std::make_shared<economy::assets::inventory::client::Item>();
    asset->mutable_presentable()->set_icon(icon);
    zek::assets::presentables::common::presentables::RarityPresentable presentable;
    presentable.set_rarity(static_cast<int32_t>(rarity));
    *asset->mutable_presentables()->add_sources()->mutable_data() =
        zek::assets::proto2any::common::Pack(presentable);
    const auto item = std::make_shared<InventoryItemState>(icon);
    item->OnAsset(asset);
    Own(*item, quantity);
    return item;
}

class InventoryWidgets : public WidgetTest {};

TEST_F(InventoryWidgets, AHeaderHasOneQuickFilterForEachTabOfItsDocument) {
    auto& header = Show<InventoryHeader>();
    const auto tabs = header.All<QuickFilterTab>();
    std::string chosen;
    // The first round takes every tab and then gives them all back. The second round must receive
    // the same tabs in the same order and leaves them in use for the taps below.
    for (int round = 0; round < 2; ++round) {
        for (size_t i = 0; i < tabs.size(); ++i) {
            EXPECT_EQ(header.AddQuickFilterTab("icon-filter-all",
                                               [&, i] {
                                                   // Deselecting everything from inside the callback
                                                   // must not cost the pressed tab its own selection:
                                                   // after the taps the second tab is still active.
                                                   header.DeselectAllQuickFilters();
                                                   chosen += std::to_string(i);
                                               }),
                      tabs[i]);
        }
        // With every tab of the document in use, one more request gets null instead of a new tab.
        EXPECT_EQ(header.AddQuickFilterTab("icon-filter-all", {}), nullptr);
        if (round == 0) header.ClearQuickFilters();
    }
    Test.RunSeconds(0.1f);
    // One digit for each tab in document order, so "000100" means that only the fourth of six tabs
    // is active.
    const auto active = [&] {
        std::string all;
        for (const auto* const tab : tabs) all += tab->HasClass("quick-filter--active") ? '1' : '0';
        return all;
    };
    // Index 3 selects the fourth tab. 6 is one past the last tab and -1 is before the first; both
    // clear the selection that the first case left behind.
    for (const auto& [index, expected] : {std::pair(3, "000100"), {6, "000000"}, {-1, "000000"}}) {
        header.SelectTabWithoutNotify(index);
        EXPECT_EQ(active(), expected);
    }
    Tap(*tabs[2]);
    Tap(*tabs[1]);
    Test.RunSeconds(0.6f);
    // Exactly one character for each tap. The selections by index above added nothing, and the
    // callbacks of the first round are gone, since otherwise a digit would appear twice.
    EXPECT_EQ(chosen, "21");
    EXPECT_EQ(active(), "010000");
}

TEST_F(InventoryWidgets, EachFilterHasOneChip) {
    auto& header = Show<InventoryHeader>();
    std::string gone;
    // "epic" comes twice, so four calls must leave three chips.
    for (const std::string id : {"epic", "rare", "epic", "might"}) {
        // The id is captured by value because the callback runs long after the loop variable is
        // gone.
        header.AddFilterChip(id, id, [&, id] {
            gone += id + " ";
            // A callback may also remove all chips, as when the filters are applied again.
            if (id == "rare") header.ClearAllFilterChips();
        });
    }
    const auto chips = [&] { return header.All<FilterChip>(); };
    toolkit::Element& row = *header.Q("inventory-header__details-row");
    EXPECT_EQ(chips().size(), 3u);
    EXPECT_FALSE(row.HasClass("hidden"));
    Test.RunSeconds(0.1f);
    Tap(*chips()[0]);
    EXPECT_FALSE(header.HasFilterChip("epic"));
    EXPECT_EQ(chips().size(), 2u);
    Test.RunSeconds(0.1f);
    // The chips are queried again because the first one is now "rare". Its callback clears the
    // row, so "might" disappears without its own callback and the log ends at "epic rare ".
    Tap(*chips()[0]);
    EXPECT_EQ(gone, "epic rare ");
    EXPECT_TRUE(chips().empty());
    EXPECT_TRUE(row.HasClass("hidden"));
}

TEST_F(InventoryWidgets, TheFooterWarnsBeforeTheInventoryIsFull) {
    auto& footer = Show<InventoryFooter>();
    // 80 of 100 gives no warning, 90 gives the soft one and 100 both. A limit of 0 counts as full
    // even with nothing owned, while NoLimit does not warn at 5000.
    const struct {
        int32_t Count, Most;
        const char *Text, *Warnings;
    } cases[] = {{80, 100, "80 {0} runes", ""},
                 {90, 100, "90/100 runes", "soft"},
                 {100, 100, "100/100 runes", "soft full"},
                 {0, 0, "0/0 runes", "soft full"},
                 {5000, InventoryOverflow::NoLimit, "5000 {0} runes", ""}};
    for (const auto& [count, most, text, warnings] : cases) {
        footer.SetFooterOverflowText("{0} runes", count, most);
        const auto& overflow = *footer.Q<InventoryOverflow>();
        EXPECT_EQ(footer.Q<LineHeightLabel>()->Text(), text);
        // The two classes are read separately, because a full inventory carries both and must give
        // "soft full". One footer serves all cases, so a class left over from an earlier case
        // would fail here.
        EXPECT_EQ(std::string(overflow.HasClass("inventory-overflow--soft-warning") ? "soft" : "") +
                      (overflow.HasClass("inventory-overflow--warning") ? " full" : ""),
                  warnings);
    }
}

TEST_F(InventoryWidgets, ACardShowsItsLatestData) {
    auto& card = Show<InventoryItem>("InventoryItemIcon");
    int gone = 0, pressed = 0;
    card.OnItemQuantityReachedZero = [&](InventoryItem&) { ++gone; };
    card.ItemPressedCallback = [&] { ++pressed; };
    // Level and amount on either side of a bar: "|5" is an item with an amount and no level, "12|"
    // a gear with a level and no amount.
    const auto texts = [&] {
        const auto text = [&](const char* name) { return card.Q<toolkit::Label>(name)->Text(); };
        return text("level-label-number") + "|" + text("quantity-label");
    };
    const auto first = MakeItem("icon-energy", Rarity::T4, 5),
               second = MakeItem("icon-chest", Rarity::T2, 1500);
    card.SetDataForInventory(first);
    EXPECT_EQ(texts(), "|5");
    EXPECT_TRUE(card.HasClass("inventory-item--epic"));
    // Switching from an item to a gear must empty the amount label as well as fill the level, and
    // the rarity class must follow.
    card.SetDataForInventory(MakeRune("Tide", "m", Rarity::T3, 12));
    EXPECT_EQ(texts(), "12|");
    EXPECT_TRUE(card.HasClass("inventory-item--rare"));
    card.SetDataForInventory(second);
    EXPECT_EQ(texts(), "|1,500");
    // The card has moved on to the second item, so a change of the first must neither alter the
    // label nor count as reaching zero.
    Own(*first, 0);
    EXPECT_EQ(texts(), "|1,500");
    EXPECT_EQ(gone, 0);
    // After an absence the card must still follow its item, and the drop to 0 must be reported
    // once, not once for each time it was shown.
    LeaveAndComeBack();
    Own(*second, 0);
    EXPECT_EQ(texts(), "|0");
    EXPECT_EQ(gone, 1);
    // The item still owns 0, so the label now differs from the item's own amount.
    card.SetQuantityTo(1200);
    EXPECT_EQ(texts(), "|1,200");
    Tap(card);
    Test.RunSeconds(0.5f);
    EXPECT_EQ(pressed, 1);
}

TEST(InventoryPictures, HeaderCardsAndFooter) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/inventory", "Inventory", [](toolkit::Element& all) {
        auto& header = *all.Q<InventoryHeader>();
        for (const char* const icon :
             {"icon-filter-all", "icon-role-attack", "icon-role-defense"}) {
            header.AddQuickFilterTab(icon, {});
        }
        header.SelectTabWithoutNotify(0);
        header.SetResultsCountText("21 runes");
        header.UpdateSort(true);
        header.AddFilterChip("epic", "Epic", {});
        header.AddFilterChip("rare", "Rare", {});
        const auto add = [&](const char* into) -> InventoryItem& {
            return AddInstance<InventoryItem>(*all.Q(into), "InventoryItemIcon");
        };
        // One card for each rarity, with the optional parts spread over them: T5 shows a hero, T3
        // a notification, those below T3 a checkbox, and of these only T2 is checked. The level is
        // four times the numeric value of the rarity.
        for (const Rarity rarity : {Rarity::T5, Rarity::T4, Rarity::T3, Rarity::T2, Rarity::T1}) {
            auto& card = add("runes");
            card.SetDataForInventory(
                MakeRune("Tide", "m", rarity, 4 * static_cast<int>(rarity), "icon-gear-might-t5"),
                rarity == Rarity::T3);
            if (rarity == Rarity::T5) card.SetBind("aska_base_portrait");
            card.SetHasCheckbox(rarity < Rarity::T3);
            card.SetChecked(rarity == Rarity::T2);
        }
        // The unspecified rarity covers the look of a card that has none.
        for (const auto& [icon, rarity, amount] :
             {std::tuple("icon-consumables-heal", Rarity::Unspecified, 24),
              {"icon-energy", Rarity::T3, 3},
              {"icon-chest", Rarity::T5, 1}}) {
            add("items").SetDataForInventory(MakeItem(icon, rarity, amount));
        }
        // 195 of 200 is closer to the limit than the 90 of 100 that already warns in the footer
        // test, but not yet full.
        all.Q<InventoryFooter>()->SetFooterOverflowText(
            "{0} Runes. When the limit is reached, all additional runes will be sent to your "
            "inbox.",
            195, 200);
    }));
}

}  // namespace
}  // namespace ui
