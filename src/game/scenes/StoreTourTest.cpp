/*
 * Buys offers in the store by scripted taps, once with the game's own currencies and once through
 * a scripted app store, and then compares the player's resources with the expected amounts. The
 * script is played from `EachFrame`, so it advances whenever `RunWhile` runs the game.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "economy/inventory/InventoryManager.h"
#include "economy/testing/ScriptedAppStore.h"
#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "ui/foundation/InputScript.h"

namespace game {
namespace {

TEST(Store, OffersCanBePurchasedByTaps) {
    TestGame game(TestGame::AtHome());
    ui::InputScript player(base::ReadFile("content/resources/input/Store.taps"));
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    const auto& inventory = ManagerOf<economy::InventoryManager>();
    EXPECT_LT(inventory.GetResource("currency/hc")->Quantity(), 150);
    // The player buys only the missing coins, in steps of 20, and gets others with the chests and
    // the gift.
    EXPECT_NEAR(inventory.GetResource("currency/sc")->Quantity(), 3 * 500 + 250, 19);
}

TEST(Store, GemsCanBePurchasedForRealMoney) {
    // The store, its offer and the result of the next payment are set up before the game is
    // created.
    const auto phone = economy::ScriptedAppStore::Install();
    phone->ForSale = {{"com.marbolen.qtrov.gems.pouch", true, "4,99 €"}};
    phone->Next = {engine::AppStore::Payment::Paid, {"t", "", "receipt", 4.99, "EUR"}, "", ""};
    TestGame game(TestGame::AtHome());
    ui::InputScript player(
        "then HomeMenuScreen button-store\n"
        "then StoreScreen TabMenu > 0.85 0.5\n"
        "then StoreScreen item-card__root__gems/pouch\n"
        "then ModalPurchaseConfirmation .button--primary\n"
        "then BrokerageScreen banner-buttons .button\n");
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    const auto gems = [] {
        return ManagerOf<economy::InventoryManager>().GetResource("currency/hc")->Quantity();
    };
    // The outcome of this wait isn't checked, because the next line shows the actual amount if it
    // differs from 150 + 280 = 430.
    game.RunWhile([&] { return gems() < 150 + 280; });
    EXPECT_EQ(gems(), 150 + 280);
}

}  // namespace
}  // namespace game
