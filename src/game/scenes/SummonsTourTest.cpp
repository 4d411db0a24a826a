#include <gtest/gtest.h>

#include "base/Files.h"
#include "economy/inventory/InventoryManager.h"
#include "game/platform/ZEK.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "heroes/summoning/SummoningManager.h"
#include "ui/foundation/InputScript.h"

namespace game {
namespace {

TEST(Summons, BringHeroesByTapsFromHomeOn) {
    TestGame game({{"FirstGameState", GameStateHome::StateName}});
    ui::InputScript player(base::ReadFile("content/resources/input/Summons.taps"));
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    const auto& inventory = ManagerOf<economy::InventoryManager>();
    EXPECT_EQ(inventory.GetItem("summon/standard/base")->Quantity(), 0);
    EXPECT_EQ(inventory.GetResource("currency/hc")->Quantity(), 150 - 50);
    EXPECT_EQ(ManagerOf<heroes::SummoningManager>().Summons().back()->Count, 12);
}

}  // namespace
}  // namespace game
