/*
 * Checks the sale of items from three sides: taps on the real screens, the requests that reach the
 * server, and the prices in the configuration. The tests with a game run it against a local server
 * and wait for frames until the result has arrived. The request test replaces the server's sell
 * handler with one that writes down what it is asked. The last test needs no game and compares
 * sets of IDs from the configuration files.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/CompositeFormat.h"
#include "base/Files.h"
#include "base/Json.h"
#include "economy/gamestore/GamestoreManager.h"
#include "economy/inventory/InventoryManager.h"
#include "economy/services/gamestore/game/v1/gamestore.methods.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "heroes/gears/GearsManager.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/InventoryFullModal.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace game {
namespace {

using economy::InventoryManager, heroes::GearsManager;

size_t CountRunes() {
    return std::ranges::count_if(ManagerOf<GearsManager>().PlayerGears(), [](const auto& gear) {
        return gear->Now()->TemplateID.starts_with("rune");
    });
}

TEST(Inventory, ItemsCanBeSoldByTaps) {
    TestGame game(TestGame::AtHome());
    ui::InputScript player(base::ReadFile("content/resources/input/Inventory.taps"));
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    const auto& inventory = ManagerOf<InventoryManager>();
    const auto quantities = [&] {
        return std::tuple(inventory.GetResource("currency/sc")->Quantity(),
                          inventory.GetItem("consumable/healing")->Quantity(),
                          inventory.GetItem("gxp/rune/small")->Quantity(), CountRunes());
    };
    // The sums are 2500 + 150 + 240 + 360 = 3250 for the currency, 2 healing items, 20 + 4 + 6 =
    // 30 small rune items, and 12 - 3 = 9 runes.
    const std::tuple expected(2500.0 + 3 * 50 + 240 + 2 * 180, 2, 20 + 4 + 2 * 3, 12u - 3);
    // The last sale can still be under way when the script ends. The result of the wait is
    // ignored, because the comparison below shows the actual quantities.
    game.RunWhile([&] { return quantities() != expected; });
    EXPECT_EQ(quantities(), expected);
}

/// Waits for the home screen.
bool ComesHome(TestGame& game) {
    return game.RunWhile([] {
        // The order matters: the screen manager is asked only when the transition is over.
        return GameStateManager::Instance()->IsTransitioning() ||
               ui::ScreenManager::Instance()->ActiveScreen() != "HomeMenuScreen";
    });
}

TEST(Inventory, OpensFromTheWarningAboutAFullInventory) {
    TestGame game(TestGame::AtHome());
    ASSERT_TRUE(ComesHome(game));
    ui::InputScript player("then InventoryFullModal StandardButtonRow > 0.75 0.5");
    // The script starts to play before the modal is shown, and its single step names that modal.
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    auto& screens = *ui::ScreenManager::Instance();
    screens.ShowOverlay<ui::InventoryFullModal>(std::make_shared<ui::InventoryFullModalData>());
    EXPECT_TRUE(game.RunWhile([&] { return screens.ActiveScreen() != "ReworkedInventoryScreen"; }));
}

TEST(Inventory, SellsOnlyItemsThatStillExist) {
    TestGame game(TestGame::AtHome());
    ASSERT_TRUE(ComesHome(game));
    std::mutex lock;
    std::string asked;
    using namespace economy::services::gamestore::game::v1;
    using zek::services::brokerage::common::ExchangeResult;
    game.Server.Handle(
        GamestoreServiceMethods::Sell, [&](const SellRequest& request, localserver::Call&) {
            const std::lock_guard guard(lock);
            // Each request starts with a bar, so a second request would be visible, and an empty
            // text means that nothing was sent.
            asked += "| ";
            for (const auto& line : request.price_quantities()) {
                asked += base::CompositeFormat("{0} {1} ", line.price_i_d(), line.quantity());
                // Lines for single runes carry the ID of the gear in their context, while
                // stackable items have only a price and a quantity.
                if (line.price_context_size() > 0) asked += line.price_context().at("gid") + " ";
            }
            return ExchangeResult();
        });
    const auto item = [](const char* id, int amount) {
        auto unit = ui::UnitOf({}, *ManagerOf<InventoryManager>().GetItem(id));
        return ui::InventoryUnitSelection{unit, amount};
    };
    std::vector<ui::InventoryUnitSelection> anchors;
    for (const auto& gear : ManagerOf<GearsManager>().PlayerGears()) {
        if (gear->Now()->TemplateID == "rune/harbour/might") {
            anchors.push_back({ui::UnitOf({}, *gear)});
        }
    }
    // The cases below use two runes of the same kind, to show that each is sold under its own ID.
    ASSERT_EQ(anchors.size(), 2u);
    ui::InventoryUnitSelection gone = anchors[0];
    // The copy differs from a real rune only in its ID, which belongs to no gear of the player.
    gone.Unit.ModelId = "gone";
    const auto sale = [](const ui::InventoryUnitSelection& anchor) {
        return "rune/harbour/might/base 1 " + anchor.Unit.ModelId + " ";
    };
    // An empty selection, an amount of zero, a missing rune and the cosmetic lead to no request.
    // An amount of 99 is cut to 5. In the mixed case the missing rune is dropped, and the others
    // keep their order in one request.
    const struct {
        std::vector<ui::InventoryUnitSelection> Selections;
        std::string Request;
    } cases[] = {
        {{}, ""},
        {{item("consumable/healing", 0), gone}, ""},
        {{item("cosmetic/aska", 1)}, ""},
        {{item("consumable/healing", 99)}, "| consumable/healing 5 "},
        {{anchors[0], gone, item("cxp/small", 3), anchors[1]},
         "| " + sale(anchors[0]) + "cxp/small 3 " + sale(anchors[1])},
    };
    for (const auto& [selections, request] : cases) {
        // The text is cleared for each case, or the requests of earlier cases would be compared
        // again.
        asked.clear();
        const auto sold = ui::GameUIManager::Ask(ui::TrovSellInventoryItemsMessage(selections));
        // The message has to complete even if no request is sent.
        EXPECT_TRUE(game.RunWhile([&] { return !sold.IsDone(); }));
        EXPECT_EQ(asked, request);
    }

    // From here on the server refuses each sale. The message must finish with an error rather than
    // stay pending.
    game.Server.Handle(GamestoreServiceMethods::Sell,
                       [](const SellRequest&, localserver::Call&) -> ExchangeResult {
                           throw localserver::Error(grpc::INVALID_ARGUMENT, "not now");
                       });
    const auto refused =
        ui::GameUIManager::Ask(ui::TrovSellInventoryItemsMessage({item("cxp/small", 1)}));
    EXPECT_TRUE(game.RunWhile([&] { return !refused.IsDone(); }));
    EXPECT_TRUE(refused.Error()) << "the drawer stays open, so that the player can try again";
}

/// Collects the IDs of all runes and moves in lists of rewards, offers and so on.
void FindGears(const base::Json& config, std::set<std::string>& ids) {
    // The default for a missing type is null, which never equals "ger", so objects without a type
    // are passed over.
    if (config.is_object() && config.value("type", base::Json()) == "ger") {
        ids.insert(config["i_d"]);
    }
    // Plain values end the recursion. An object that matched above is still searched, because it
    // can contain further entries.
    if (!config.is_structured()) return;
    for (const base::Json& part : config) FindGears(part, ids);
}

TEST(Inventory, AllGearsThatPlayersCanGetHaveASellPrice) {
    std::set<std::string> owned, sellable;
    for (const auto& file : base::ListFiles("content/config")) {
        if (file.Path.extension() != ".json") continue;
        FindGears(base::ParseJson(base::ReadFile(file.Path)), owned);
    }
    const auto store = base::ParseJson(base::ReadFile("content/config/gamestore.json"));
    for (const auto& price : store["economy.assets.gamestore.common.Price"]) {
        // A price without sell_price doesn't make its gear sellable. Since the store's file is
        // also among those read above, a difference between the sets means a gear that has no sell
        // price.
        if (price.contains("sell_price")) FindGears(price["entry"], sellable);
    }
    EXPECT_EQ(owned, sellable);
}

}  // namespace
}  // namespace game
