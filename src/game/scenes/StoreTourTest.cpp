#include <gtest/gtest.h>

#include "base/Files.h"
#include "economy/inventory/InventoryManager.h"
#include "game/platform/ZEK.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "ui/foundation/InputScript.h"

namespace game {
namespace {

TEST(Store, SellsByTapsFromHomeOn) {
    TestGame game({{"FirstGameState", GameStateHome::StateName}});
    ui::InputScript player(base::ReadFile("content/resources/input/Store.taps"));
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    const auto& inventory = ManagerOf<economy::InventoryManager>();
    EXPECT_EQ(inventory.GetResource("currency/hc")->Quantity(), 150 - 2 * 50);
    EXPECT_EQ(inventory.GetResource("currency/sc")->Quantity(),
              2500 + 2 * 1000 - 4000 + 3 * 500 + 250);
}

}  // namespace
}  // namespace game
