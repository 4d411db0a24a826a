/*
 * Tests the inventory screen end to end: which cards a tab shows, in what order, and when the tabs
 * are rebuilt. The fixture stores tabs and items as assets, gives the player some of the items,
 * logs in and hands the client's root to the UI store, where the screen looks up its managers. The
 * test then changes the inventory or the assets, lets client and screens run for a while, and
 * compares the cards with a string of IDs and amounts.
 */
#include "economy/testing/EconomyTest.h"
#include "screens/ScreensTesting.h"
#include "screens/inventory/ReworkedInventoryScreen.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {
namespace {

using economy::TrovInventoryManager;

class InventoryScreenTest : public economy::EconomyTest {
protected:
    // The items are listed out of order, so that `a3 b3 late3` shows both sort keys at work: first
    // the order, 0 or 9, then the ID. `none` is placed on a tab but not given, so it starts
    // without a card.
    InventoryScreenTest()
        : EconomyTest({platform::CreateManager<economy::GamestoreManager>,
                       platform::CreateManager<TrovInventoryManager>}) {
        PutTab("supplies", 1);
        PutTab("training", 2);
        for (const auto& [id, order, category] :
             {std::tuple("late", 9, 1), {"b", 0, 1}, {"a", 0, 1}, {"none", 0, 1}, {"xp", 0, 2}}) {
            Place(id, order, category);
        }
        client.LoadAssets();
        for (const char* const id : {"late", "b", "a", "xp"}) Give("itm", id, 3);
        Login();
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    }
    ~InventoryScreenTest() override { GameUIManager::Destroy(); }

    // `category` doubles as the sort order, so the tab for category 1 comes before the one for
    // category 2.
    void PutTab(const std::string& id, int category) {
        TrovInventoryManager::Tab tab;
        tab.set_id(id);
        tab.set_sort_order(category);
        tab.add_categories(category);
        client.Assets.Put("trovinventory", id, tab);
    }
    void Place(const std::string& id, int order, int category) {
        using namespace trov::assets::trovinventory::client;
        auto item = platform::Parse<ItemAsset>("item {info {i_d: '" + id + "'}} presentable {}");
        InventoryCategoryPresentable on;
        on.set_category(category);
        zek::assets::presentables::common::presentables::OrderPresentable at;
        at.set_order(order);
        auto& sources = *item.mutable_presentables();
        *sources.add_sources()->mutable_data() = zek::assets::proto2any::common::Pack(on);
        *sources.add_sources()->mutable_data() = zek::assets::proto2any::common::Pack(at);
        client.Assets.Put("inventory", id, item);
    }
    /// Returns the cards on show, with their amounts.
    std::string Shown() {
        // The cards are fetched asynchronously, so a single update may not bring them; ten rounds
        // give the screens one second in steps of 0.1.
        for (int i = 0; i < 10; ++i) {
            client.Root->Update();
            Screens.Run(0.1f);
        }
        auto* const tab = Screens.Screens->CurrentScreen()->Q<InventoryStateView>();
        std::string all;
        const auto items = tab ? tab->DataSourceOfType()->InventoryItems() : nullptr;
        for (int i = 0; items && i < items->Count(); ++i) {
            const auto card = std::dynamic_pointer_cast<BrokerageItemCardData>(items->At(i));
            all += card->EntryId() + std::to_string(card->Quantity()) + " ";
        }
        return all;
    }

    TestScreens Screens;
};

TEST_F(InventoryScreenTest, ATabFollowsTheInventory) {
    auto& screen = Screens.Show<ReworkedInventoryScreen>();
    EXPECT_EQ(Shown(), "a3 b3 late3 ");
    // Taking 3 of 3 leaves `b` at 0, which removes its card, while `none` with order 0 now sorts
    // between `a` and `late`.
    Give("itm", "b", -3);
    Give("itm", "none", 1);
    WaitFor([&] { return ItemQuantity("b") == 0 && ItemQuantity("none") == 1; });
    EXPECT_EQ(Shown(), "a3 none1 late3 ");

    auto& tabs = *dynamic_cast<TabViewData*>(screen.Q<TabView>()->OwnDataSource().get());
    tabs.SetCurrentTab(tabs.Tabs()[1]);
    EXPECT_EQ(Shown(), "xp3 ");
    // A rebuild would lead back to the first tab, so the second one still being on show proves
    // that there was none.
    client.LoadAssets();  // nothing has changed
    EXPECT_EQ(Shown(), "xp3 ");
    PutTab("more", 3);
    client.LoadAssets();
    EXPECT_EQ(Shown(), "a3 none1 late3 ");
}

}  // namespace
}  // namespace ui
