/*
 * Drives the inventory screen, its drawers and its sales against a local server with a small set
 * of assets. The fixture fills the catalogues, gives the player items and gears, logs in and
 * publishes the client's root to the UI store. Its helpers tap parts of the screen, let some time
 * pass and describe the listed cards as one string that a test can compare. A derived fixture
 * records the sale messages of the UI and leaves the answer to the test, which decides when a sale
 * fails or succeeds. The expected strings depend on the fixture's names, amounts, places and
 * prices, so a change to those affects many tests.
 */
#include "base/Text.h"
#include "economy/testing/EconomyTest.h"
#include "engine/graphics/PictureTesting.h"
#include "heroes/gears/GearsManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "screens/ScreensTesting.h"
#include "screens/inventory/InventoryCard.h"
#include "screens/inventory/InventoryPanelsScreen.h"
#include "toolkit/controls/ScrollView.h"
#include "trov/services/gears/game/v1/gears.methods.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/drawers/SideDrawerUseConsumable.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/inventory/InventoryFooter.h"
#include "ui/widgets/inventory/InventoryHeader.h"
#include "ui/widgets/inventory/InventoryItem.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {
namespace {

using economy::GamestoreManager, heroes::GearsManager;
using platform::CreateManager, platform::Parse;

// Returns a container with one presentable as protobuf text, ready to be pasted into the text of
// an asset. A message with `set_rarity` gets the value as its rarity; any other type needs
// `set_order`.
template <class T>
std::string Packed(int value) {
    T presentable;
    // Decided at compile time for each `T`, so the branch for the setter that a message lacks
    // isn't compiled.
    if constexpr (requires { presentable.set_rarity(value); }) {
        presentable.set_rarity(value);
    } else {
        presentable.set_order(value);
    }
    zek::assets::presentables::common::PresentablesContainer container;
    *container.add_sources()->mutable_data() = zek::assets::proto2any::common::Pack(presentable);
    return container.ShortDebugString();
}
using zek::assets::presentables::common::presentables::OrderPresentable;
using zek::assets::presentables::common::presentables::RarityPresentable;

class InventoryPanelsTest : public economy::EconomyTest {
protected:
    explicit InventoryPanelsTest(TestScreens::Outputs output = TestScreens::Outputs::None)
        : EconomyTest({CreateManager<platform::BuffsManager>,
                       CreateManager<platform::StatTypesManager>,
                       CreateManager<platform::TagsManager>, CreateManager<GamestoreManager>,
                       CreateManager<GearsManager>}),
          Screens({}, output) {
        PutItems();
        PutGears();
        client.LoadAssets();
        // The amounts reappear in the expected names, such as "Pepper7" and "Primer20". An amount
        // of 1 isn't written, as with Thermos.
        for (const auto& [id, amount] : {std::pair("consumable/healing", 5),
                                         {"consumable/revive", 2},
                                         {"consumable/boost/pepper", 7},
                                         {"consumable/reuse", 1},
                                         {"consumable/energy", 1},
                                         {"cxp/small", 20},
                                         {"gxp/rune/small", 4}}) {
            Give("itm", id, amount);
        }
        // The player has more of these than one card can show.
        PutItem("consumable/healing", "Bandage", 2, 50, "limits {max {number_value: 3}}");
        // The limit of 3 arrives after the 5 pieces were given, so the item exceeds it and appears
        // as one card with 3 and one with 2.
        client.LoadAssets();
        Login();
        client.Get<GearsManager>().OnLogin().Get();
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    }
    // The body runs before the members and the base class are destroyed, so the store goes while
    // the client still exists.
    ~InventoryPanelsTest() override { GameUIManager::Destroy(); }

    // `thing` is the inside of the price's entry and `price` a whole field for selling or buying.
    // The price is found through its entry, so `id` may differ from the thing's ID.
    void PutPrice(const std::string& id, const std::string& thing, const std::string& price) {
        client.Assets.Put(
            "gamestore", id,
            Parse<GamestoreManager::Price>("i_d: '" + id + "' entry {" + thing + "} " + price));
    }
    static std::string Coins(int amount) {
        return "sell_price {entries {type: 'rss' i_d: 'currency/sc' quantity: '" +
               std::to_string(amount) + "'}}";
    }
    // A negative `order` leaves the item without a place, and a `value` of 0 leaves it without a
    // price. Pepper has neither, so it comes first by default and can't be sold.
    void PutItem(const std::string& id, const std::string& name, int order, int value,
                 const std::string& limits = "") {
        auto item = Parse<ItemAsset>("item {info {i_d: '" + id + "' " + limits +
                                     "}} presentable {name_localized {translated: '" + name +
                                     "'}} presentables {" + Packed<OrderPresentable>(order) + "}");
        if (order < 0) item.clear_presentables();
        client.Assets.Put("inventory", id, item);
        if (value > 0) PutPrice(id, "type: 'itm' i_d: '" + id + "'", Coins(value));
    }
    void PutItems() {
        PutItem("consumable/healing", "Bandage", 2, 50);
        PutItem("consumable/revive", "Salts", 1, 100);
        PutItem("consumable/boost/pepper", "Pepper", -1, 0);
        PutItem("consumable/reuse", "Hidden", 0, 1);
        PutItem("consumable/energy", "Thermos", 3, 100);
        // Thermos gets a second price, for buying only. Sorting by value still has to use its sell
        // price of 100, which puts it last; without a value it would come first.
        PutPrice("a/offer", "type: 'itm' i_d: 'consumable/energy'", "buy_price {entries {}}");
        PutItem("cxp/small", "Primer", 2, 10);
        PutItem("gxp/rune/small", "Dust", 1, 8);
    }
    // Registers a template for each gear and collects the owned gears in one text, which becomes
    // the server's answer at the end.
    void PutGears() {
        std::string owned;
        // A `rarity` of 0 adds no rarity presentable, a `value` of 0 no price, and an empty
        // `wearer` means that no hero has equipped the gear.
        const auto put = [&](const std::string& id, const std::string& name, const char* more,
                             int rarity, int level, int value, const char* wearer = "") {
            client.Assets.Put(
                "gears", id,
                Parse<GearsManager::Template>(
                    "i_d: '" + id +
                    "' ownable: true presentable {icon: 'icon-gear-might-t3' name {translated: '" +
                    name + "'}} " + more +
                    (rarity ? " presentables {" + Packed<RarityPresentable>(rarity) + "}" : "")));
            // The name also serves as the gear's ID, which is why a sale of the move Wave reads
            // "Wave 1". A higher level gets an earlier time: level 9 is acquired at second 91 and
            // level 1 at second 99, so sorting by time runs against sorting by level.
            owned += "gears {i_d: '" + name + "' template_i_d: '" + id +
                     "' level {level: " + std::to_string(level) +
                     "} acquired_at {seconds: " + std::to_string(100 - level) +
                     "} equip {equip_i_d: '" + wearer + "'}}";
            if (value > 0) {
                PutPrice(id + "/base", "type: 'ger' i_d: '" + id + "'", Coins(value));
            }
        };
        const char* const set =
            "socket_tag: 'm' gear_set {i_d: 'tide' presentable {name_localized {translated: "
            "'Tide'}}}";
        // Anchor and Buoy have the same rarity, level and set, so their names decide between them
        // by default. They differ in value and in being equipped, which the sort by value and the
        // filter "Unequipped" rely on.
        put("rune/a", "Anchor", set, 3, 4, 30, "aska");
        put("rune/b", "Buoy", set, 3, 4, 90);
        put("rune/c", "Coral", "socket_tag: 'r'", 1, 9, 0);
        put("rune/d", "Drop", "socket_tag: 't'", 0, 1, 60);
        put("move/wave", "Wave", "level_profile_i_d: 'special1' u_i_tags: 'far'", 0, 2, 10);
        put("move/gust", "Gust", "level_profile_i_d: 'special2'", 0, 2, 20, "aska");
        put("move/fall", "Fall", "level_profile_i_d: 'special3'", 0, 1, 0);
        for (const char* const id : {"special1", "special2", "special3"}) {
            client.Assets.Put("gears", id,
                              Parse<GearsManager::LevelProfile>("i_d: '" + std::string(id) + "'"));
        }
        using namespace trov::services::gears::game::v1;
        // The answer is parsed once and copied into the handler, so each request gets the same
        // gears.
        client.Server.Handle(GearsServiceMethods::GetGears,
                             [reply = Parse<GetGearsResponse>(owned)](
                                 const auto&, localserver::Call&) { return reply; });
    }

    // Updates the client before the UI in each of ten steps, so that changes from the server can
    // reach the screen and short animations can end.
    void Run() {
        for (int i = 0; i < 10; ++i) {
            client.Root->Update();
            Screens.Run(0.1f);
        }
    }
    InventoryPanelsScreen& Show() {
        auto& screen = Screens.Show<InventoryPanelsScreen>();
        Run();
        return screen;
    }
    void Tap(const std::string& part) {
        Screens.Tap(MustQ(*Screens.Screens->CurrentScreen(), part));
        Run();
    }
    // Taps only the first card of that name and then returns, because the tap may rebuild the
    // cards being iterated. Cards without data are skipped, and a name that isn't shown does
    // nothing.
    void TapCard(const std::string& name) {
        for (auto* const card : Screens.Screens->CurrentScreen()->All<InventoryCard>()) {
            if (card->DataSourceOfType() && card->DataSourceOfType()->Thing.Unit.Name == name) {
                Screens.Tap(*card);
                return Run();
            }
        }
    }
    /// Chooses the option of that name in the filter drawer.
    void Choose(const std::string& name) {
        auto& screens = *Screens.Screens;
        Tap("filter-button");
        // Takes the options from the drawer's data and calls them directly, so an option needn't
        // be visible to be chosen.
        const auto drawer =
            std::dynamic_pointer_cast<FilterDrawerData>(screens.OverlayScreens().back()->GetData());
        // Goes through copies of the three sections, so a callback may change the drawer's data
        // meanwhile. A section without a value counts as empty. Names have to match exactly,
        // including their case, as in "RUNES".
        for (const auto& groups : {drawer->SortData, drawer->FilterData, drawer->TagDataSections}) {
            for (const auto& group : groups.value_or(std::vector<FilterGroupData>())) {
                for (const auto& item : group.FilterItems) {
                    if (item.Name == name) item.Callback();
                }
            }
        }
        screens.CloseAllOverlays();
        Run();
    }
    // Reads the items of the grid and not its elements, so that cards outside the visible part are
    // counted too.
    InventoryCards Cards() {
        InventoryCards cards;
        const auto& grid = *Screens.Screens->CurrentScreen()->Q<ItemGridView>();
        for (int i = 0; i < grid.ItemCount(); ++i) {
            cards.push_back(std::dynamic_pointer_cast<InventoryCardData>(grid.ItemAt(i)));
        }
        return cards;
    }
    // Joins the cards in their listed order as name, amount if above 1, and "!" if checked. For
    // example, a checked card with 3 Bandages followed by 2 Salts gives "Bandage3! Salts2".
    std::string Names() {
        std::string names;
        for (const auto& card : Cards()) {
            names += (names.empty() ? "" : " ") + card->Thing.Unit.Name;
            if (card->Amount() > 1) names += std::to_string(card->Amount());
            if (card->IsChecked()) names += "!";
        }
        return names;
    }

    TestScreens Screens;
};

// Applies the choices of each case in turn and compares the resulting list. The cases share one
// screen, so each has to undo its choices before the next.
TEST_F(InventoryPanelsTest, FilterAndSortTheirItems) {
    const char *const powerUps = "power-ups", *const upgrades = "upgrades", *const runes = "runes",
                      *const moves = "special-moves";
    // Choosing a filter twice removes it again. "Descending", "Misc", "Misc" even ends in
    // ascending order, because removing the last filter resets the order and direction. Sorting by
    // count shows that both Bandage cards count as 5: they come after Salts with 2 and before
    // Pepper with 7.
    const struct {
        const char* Panel;
        std::vector<const char*> Choices;
        const char* Names;
    } cases[] = {
        {powerUps, {}, "Pepper7 Salts2 Bandage3 Bandage2 Thermos"},
        {powerUps, {"Descending"}, "Thermos Bandage3 Bandage2 Salts2 Pepper7"},
        {powerUps, {"Name"}, "Bandage3 Bandage2 Pepper7 Salts2 Thermos"},
        {powerUps, {"Count"}, "Thermos Salts2 Bandage3 Bandage2 Pepper7"},
        {powerUps, {"Value"}, "Pepper7 Bandage3 Bandage2 Salts2 Thermos"},
        {powerUps, {"Recovery"}, "Salts2 Bandage3 Bandage2"},
        {powerUps, {"Recovery", "Boosts"}, ""},
        {powerUps, {"Name", "Misc"}, "Thermos"},
        {powerUps, {"Descending", "Misc", "Misc"}, "Pepper7 Salts2 Bandage3 Bandage2 Thermos"},
        {upgrades, {}, "Dust4 Primer20"},
        {upgrades, {"Legends"}, "Primer20"},
        {upgrades, {"Legends", "RUNES"}, "Dust4"},
        {runes, {}, "Anchor Buoy Coral Drop"},
        {runes, {"Descending"}, "Anchor Buoy Coral Drop"},
        {runes, {"Rarity"}, "Drop Coral Anchor Buoy"},
        {runes, {"Level", "Descending"}, "Coral Anchor Buoy Drop"},
        {runes, {"Acquired"}, "Coral Anchor Buoy Drop"},
        {runes, {"Value"}, "Coral Anchor Drop Buoy"},
        {runes, {"Mighty"}, "Anchor Buoy"},
        {runes, {"Tide", "Unequipped"}, "Buoy"},
        {runes, {"3", "1"}, ""},
        {moves, {}, "Fall Gust Wave"},
        {moves, {"Descending"}, "Wave Gust Fall"},
        {moves, {"Energy Cost"}, "Fall Wave Gust"},
        {moves, {"Energy Cost", "Descending"}, "Fall Gust Wave"},
        {moves, {"Equipped", "1"}, "Gust Wave"},
        {moves, {"2"}, "Gust"},
    };
    Show();
    std::string shown;
    for (const auto& [panel, choices, names] : cases) {
        SCOPED_TRACE(panel);
        // `exchange` returns the panel of the case before, so the menu is tapped only when the
        // panel changes.
        if (std::exchange(shown, panel) != panel) Tap(std::string("side-menu-item-") + panel);
        for (const char* const choice : choices) Choose(choice);
        EXPECT_EQ(Names(), names) << base::Join(choices, ", ");
        Screens.Tap(*Screens.Screens->CurrentScreen()->Q<QuickFilterTab>());  // shows all again
    }
}

// Follows an icon's height within its tab for 60 frames. It has to start more than 15 below the
// place where it comes to rest.
TEST_F(InventoryPanelsTest, TheQuickFiltersRiseWhenAPanelOpens) {
    auto& screen = Show();
    // The fixture's `Tap` would let the time of the animation pass before the first measurement.
    Screens.Test.Tap(MustQ(screen, "side-menu-item-runes"));
    float lowest = 0, last = 0;
    for (int frame = 0; frame < 60; ++frame) {
        Screens.Test.RunSeconds(1.f / 60);
        auto* const tab = screen.Q<QuickFilterTab>();
        // The new panel's tabs may not exist in the first frames.
        if (!tab) continue;
        last = tab->Q("filter-icon")->WorldBound().y - tab->WorldBound().y;
        // The y axis points down, so the largest value is the lowest position.
        lowest = std::max(lowest, last);
    }
    EXPECT_GT(lowest, last + 15);
}

// A changed amount must leave the scroll position alone, while a new order has to return to the
// top.
TEST_F(InventoryPanelsTest, ScrollToTheTopOnlyWhenTheOrderChanges) {
    // These 56 items and the fixture's Primer and Dust make the 58 cards expected below, enough
    // for the list to scroll.
    for (int i = 0; i < 56; ++i) {
        const std::string id = "cxp/" + std::to_string(i);
        PutItem(id, id, i, 0);
        Give("itm", id, 1);
    }
    client.LoadAssets();
    auto& screen = Show();
    Tap("side-menu-item-upgrades");
    auto& scroll = MustQ<toolkit::ScrollView>(MustQ<ItemGridView>(screen));
    scroll.SetScrollOffset({0, 50});
    Give("itm", "gxp/rune/small", 1);
    // Waits for the client's quantity to rise from 4 to 5 before letting the UI catch up.
    WaitFor([&] { return ItemQuantity("gxp/rune/small") == 5; });
    Run();
    EXPECT_EQ(Cards().size(), 58u);
    EXPECT_EQ(scroll.ScrollOffset().y, 50);
    Choose("Count");
    EXPECT_EQ(scroll.ScrollOffset().y, 0);
}

// Needs no screen, since the data alone decides whether a quick filter is active.
TEST(InventoryPanelData, ClearsTheQuickFilterWhenItNoLongerApplies) {
    const auto lets = [](const InventoryThing&) { return true; };
    const InventoryFilter other{"far", "Far", "Far", lets},
        quick{"cheap", "1", "Cost 1", lets, "rule"};
    InventoryPanelData data(InventoryUnitCategory::SpecialMove);
    data.ToggleFilter(other);
    data.SetQuickFilter(1, quick.Id);
    data.FilterOnlyBy(quick);
    EXPECT_EQ(data.QuickFilter(), 1);
    // `other` is still active, so this doesn't reset the panel. The index falls back to 0 because
    // no active filter has the quick filter's ID.
    data.ToggleFilter(quick);
    EXPECT_EQ(data.QuickFilter(), 0) << "its chip was removed";
}

TEST_F(InventoryPanelsTest, TheQuickFilterStaysSelectedWhenTheOrderChanges) {
    auto& screen = Show();
    // The tab at index 0 shows everything, so index 1 is the first with a filter, the one for
    // recovery.
    Screens.Tap(*screen.All<QuickFilterTab>()[1]);
    Run();
    Choose("Descending");
    EXPECT_EQ(Names(), "Bandage3 Bandage2 Salts2");
    EXPECT_EQ(screen.Data()->Panels[0]->QuickFilter(), 1) << "no chip shows this filter";
}

// Walks through one selection: it is started, loses its thing, survives an unanswered question,
// and is discarded first by going back and then by switching panels.
TEST_F(InventoryPanelsTest, AskBeforeDiscardingASelection) {
    auto& screen = Show();
    // Looks the button up on each use, so a check sees its current data after the list has
    // changed.
    const auto footer = [&] {
        return MustQFromInstance<StandardButton>(*screen.Q<InventoryFooter>(), "button")
            .GetOrCreateData();
    };
    const auto& panel = *screen.Data()->Panels[0];
    Choose("Name");
    Choose("Recovery");
    // The first press starts the choice. The button is disabled from then on until something is
    // selected.
    footer()->OnClick(*footer());
    EXPECT_FALSE(footer()->IsEnabled());
    TapCard("Bandage");
    EXPECT_EQ(Names(), "Bandage3! Bandage2! Salts2")
        << "all items of the same kind are selected together";
    // The selection holds IDs of things and not cards, so the two Bandage cards count as 1.
    EXPECT_EQ(footer()->LabelText(), "CONTINUE (1)");

    // Meanwhile the selected thing is used up, and the player gets another one.
    Give("itm", "consumable/healing", -5);
    Give("itm", "consumable/revive", 1);
    WaitFor([&] { return ItemQuantity("consumable/revive") == 3; });
    Run();
    EXPECT_EQ(Names(), "Salts3");
    // The Bandages were the whole selection, and a thing that no longer exists doesn't count, so
    // the button is disabled again.
    EXPECT_FALSE(footer()->IsEnabled());
    TapCard("Salts");

    // Confirms the question or just closes it. Closing without confirming counts as staying.
    const auto answer = [&](bool leaves) {
        const auto top = Screens.Screens->TopOfOverlayStack();
        ASSERT_TRUE(top);
        const auto question = std::dynamic_pointer_cast<ModalConfirmationScreenData>(top->Data);
        if (leaves) question->OnConfirmClicked();
        Screens.Screens->CloseAllOverlays();
        Run();
    };
    Tap("side-menu-item-runes");
    answer(false);
    EXPECT_EQ(screen.Data()->Shown, 0);
    EXPECT_EQ(panel.Chosen().size(), 1u);
    // The earlier question was closed, so a new one can be asked. Confirming it ends the choice
    // without leaving the screen, as the checks below show.
    screen.Data()->OnBackOverride();
    answer(true);
    EXPECT_FALSE(panel.IsChoosing()) << "the back button first ends the selection";
    EXPECT_EQ(Names(), "Salts3");
    footer()->OnClick(*footer());
    TapCard("Salts");
    Tap("side-menu-item-runes");
    answer(true);
    EXPECT_EQ(Names(), "Anchor Buoy Coral Drop");
    EXPECT_TRUE(panel.Chosen().empty());

    // A panel keeps its state while the player is elsewhere.
    Tap("side-menu-item-power-ups");
    // The order by name and the filter for recovery were chosen at the start and still apply, so
    // Salts stays the only card.
    EXPECT_EQ(Names(), "Salts3");
}

// Starts the choice directly in the panel's data and checks which moves have an enabled button. A
// disabled move still has to react to a tap, as the player may want to read about it.
TEST_F(InventoryPanelsTest, MovesThatCanNotBeSelectedForSaleAreDisabled) {
    auto& screen = Show();
    Tap("side-menu-item-special-moves");
    // Index 3 is the place of the special moves in the menu.
    screen.Data()->Panels[3]->SetIsChoosing(true);
    Run();
    std::string enabled;
    for (auto* const card : screen.All<InventoryMoveCard>()) {
        const auto data = card->DataSourceOfType();
        if (!data) continue;
        if (card->Q<SpecialMoveButton>()->IsEnabled()) enabled += data->Thing.Unit.Name;
        Screens.Tap(*card);
        EXPECT_TRUE(data->IsItemSelected()) << "a press describes the move nevertheless";
    }
    EXPECT_EQ(enabled, "Wave") << "Fall has no price, and a hero has equipped Gust";
}

// Records the sale messages that the UI sends and answers none by itself. A sale stays in progress
// until a test calls `Fail` or `Succeed`, which answer the latest one.
class InventorySalesTest : public InventoryPanelsTest {
protected:
    /// Presses a button of the topmost drawer or dialog.
    void PressButton(size_t index) {
        const auto top = Screens.Screens->OverlayScreens().back();
        Screens.Tap(*MustQ<StandardButtonRow>(*top).GetButtons().at(index));
        Run();
    }
    bool IsDrawerOpen() const { return !Screens.Screens->OverlayScreens().empty(); }
    /// Returns the units of the last requested sale, each as "id amount".
    std::string LastSale() const {
        // Needs at least one recorded sale. The cast below relies on the subscription, which
        // records no other type of message.
        std::string all;
        for (const auto& [unit, amount] :
             static_cast<const TrovSellInventoryItemsMessage&>(*Sales.back().Message).ItemsToSell) {
            all += unit.ModelId + " " + std::to_string(amount) + " ";
        }
        return all;
    }
    void Fail() {
        Sales.back().OnError(*Sales.back().Message, nullptr);
        Run();
    }
    void Succeed() {
        Sales.back().OnComplete(*Sales.back().Message);
        Run();
    }

    // Declared before the subscription, so the list exists before the first message and is
    // destroyed after the subscription ends.
    std::vector<UICommand> Sales;
    const base::Subscription Listening =
        GameUIManager::OnUIMessage().Subscribe([this](const UICommand& command) {
            if (dynamic_cast<const TrovSellInventoryItemsMessage*>(command.Message.get())) {
                Sales.push_back(command);
            }
        });
};

// Confirms with nothing selected, then sells one piece twice, with the first attempt failing. The
// drawer has to stay open after the failure and close after the success.
TEST_F(InventorySalesTest, AFailedSaleCanBeRepeated) {
    Show();
    TapCard("Salts");
    PressButton(0);
    PressButton(1);
    EXPECT_TRUE(Sales.empty()) << "nothing is selected yet";
    Screens.Tap(*Screens.Screens->OverlayScreens().back()->Q("selector-right-button"));
    Run();
    // Both rounds must send the same request. The failure at the end of the first round is what
    // allows the second one.
    for (size_t count = 1; count <= 2; ++count) {
        PressButton(1);
        PressButton(1);
        ASSERT_EQ(Sales.size(), count) << "a sale is already in progress";
        EXPECT_EQ(LastSale(), "consumable/revive 1 ");
        if (count == 1) Fail();
    }
    EXPECT_TRUE(IsDrawerOpen());
    Succeed();
    EXPECT_FALSE(IsDrawerOpen());
}

// Changes the owned amount while the dialog is open and expects its limit to follow, but not the
// amount that the player has selected.
TEST_F(InventorySalesTest, TheSaleDialogFollowsTheInventory) {
    Show();
    TapCard("Salts");
    PressButton(0);
    const auto press = [&](const char* button) {
        Screens.Tap(MustQ(*Screens.Screens->OverlayScreens().back(), button));
        Run();
    };
    press("selector-right-button");
    for (const int now : {1, 8}) {
        // `Give` takes a difference: from 2 to 1 it gets -1, and then from 1 to 8 it gets 7.
        Give("itm", "consumable/revive", now - ItemQuantity("consumable/revive"));
        WaitFor([&] { return ItemQuantity("consumable/revive") == now; });
        const auto& selector = MustQ<MinMaxSelector>(*Screens.Screens->OverlayScreens().back());
        EXPECT_EQ(selector.Max(), now);
        EXPECT_EQ(selector.Amount(), 1) << "the player's selection must be kept";
    }
    press("selector-max-button");
    PressButton(1);
    EXPECT_EQ(LastSale(), "consumable/revive 8 ");
    // The sale succeeds, but its answer is lost.
    Give("itm", "consumable/revive", -8);
    WaitFor([&] { return ItemQuantity("consumable/revive") == 0; });
    // The sale reports a failure, yet nothing is left to sell, so the drawer closes instead of
    // offering another try.
    Fail();
    EXPECT_FALSE(IsDrawerOpen());
}

// The button that confirms appears in answer to SELL, so a quick second tap must not reach it as a
// confirmation.
TEST_F(InventorySalesTest, ADoubleTapDoesNotConfirmTheSale) {
    Show();
    Tap("side-menu-item-special-moves");
    // By default the moves are listed as Fall, Gust, Wave, so index 2 is Wave, the one that can be
    // sold.
    Screens.Tap(*Screens.Screens->CurrentScreen()->All<InventoryMoveCard>().at(2));
    Tap("special-inventory-panel__salvage-button");
    const auto press = [&] {
        auto& drawer = *Screens.Screens->OverlayScreens().back();
        // Taps directly and passes only a short time, as `PressButton` would wait too long for a
        // double tap.
        Screens.Test.Tap(*MustQ<StandardButtonRow>(drawer).GetButtons().back());
        Screens.Run(0.05f);
    };
    press();  // SELL
    press();
    EXPECT_TRUE(Sales.empty());
    // After this pause the same press counts as a confirmation.
    Run();
    press();
    ASSERT_EQ(Sales.size(), 1u);
    EXPECT_EQ(LastSale(), "Wave 1 ");
}

// Sells several things at once, then repeats the sale after one of them has disappeared.
TEST_F(InventorySalesTest, SellsAllSelectedItemsThatStillExist) {
    auto& screen = Show();
    const auto& panel = *screen.Data()->Panels[0];
    const auto footer = [&] {
        Screens.Tap(MustQ(*screen.Q<InventoryFooter>(), "button"));
        Run();
    };
    footer();
    // Of the four, Pepper has no price and isn't selected, so the dialog lists Bandage, Salts and
    // Thermos.
    for (const char* const name : {"Bandage", "Salts", "Thermos", "Pepper"}) TapCard(name);
    footer();
    // Remove one of the things, and sell one Bandage less.
    Screens.Tap(*Screens.Screens->OverlayScreens().back()->All<ClearButton>().at(2));
    Run();
    // Three things were selected, and removing Thermos in the dialog also removes it from the
    // panel's selection.
    EXPECT_EQ(panel.Chosen().size(), 2u) << "Pepper can't be sold";
    // The first selector belongs to Bandage and starts at the 5 owned, so one step to the left
    // gives the 4 expected below.
    Screens.Tap(*Screens.Screens->OverlayScreens().back()->Q("selector-left-button"));
    Run();
    const auto sell = [&] {
        PressButton(1);  // SELL
        PressButton(1);  // CONTINUE
    };
    sell();
    ASSERT_EQ(Sales.size(), 1u);
    EXPECT_EQ(LastSale(), "consumable/healing 4 consumable/revive 2 ");
    // All Bandages go while the sale is still in progress. The repeated sale must then contain
    // just the Salts.
    Give("itm", "consumable/healing", -5);
    WaitFor([&] { return ItemQuantity("consumable/healing") == 0; });
    Fail();
    sell();
    ASSERT_EQ(Sales.size(), 2u);
    EXPECT_EQ(LastSale(), "consumable/revive 2 ");
    Succeed();
    EXPECT_FALSE(IsDrawerOpen());
    // A successful sale ends the choice in the panel as well as closing the drawer.
    EXPECT_FALSE(panel.IsChoosing());
}

// Renders to an offscreen image, which the comparison with a stored picture needs.
struct InventoryPictures : InventoryPanelsTest {
    InventoryPictures() : InventoryPanelsTest(TestScreens::Outputs::Offscreen) {}
};

TEST_F(InventoryPictures, RunesToSell) {
    auto& screen = Show();
    Tap("side-menu-item-runes");
    Choose("Mighty");
    // Index 2 is the place of the runes in the menu.
    screen.Data()->Panels[2]->SetIsChoosing(true);
    TapCard("Buoy");
    EXPECT_TRUE(engine::LooksLike(Screens.Test.Application.ReadScreen(),
                                  "screens/inventory/testing/Runes.png"));
}

// Opens the drawer for using power-ups without the inventory screen. It lists Bandage once,
// although the inventory shows two cards for it, so index 1 is Salts.
TEST_F(InventoryPanelsTest, APowerUpCanBeChosenInItsDrawer) {
    const auto data = std::make_shared<SideDrawerUseConsumableData>();
    auto& drawer = Screens.ShowOverlay<SideDrawerUseConsumable>(data);
    Run();
    std::string names;
    for (const auto* const card : drawer.All<InventoryItem>()) names += card->Item()->Name() + " ";
    EXPECT_EQ(names, "Bandage Salts Pepper ");
    Screens.Tap(*drawer.All<InventoryItem>()[1]);
    Run();
    EXPECT_TRUE(Screens.Screens->OverlayScreens().empty());
    // The test shares ownership of the data, so the choice can still be read after the drawer has
    // closed.
    ASSERT_TRUE(data->SelectedItem);
    EXPECT_EQ(data->SelectedItem->ID(), "consumable/revive");
}

}  // namespace
}  // namespace ui
