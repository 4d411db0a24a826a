/*
 * Summons heroes by scripted taps and checks what was paid and counted, first with a working
 * connection and then with lost responses. Both tests play their script from `EachFrame` while
 * `RunWhile` runs the game.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "base/Files.h"
#include "economy/inventory/InventoryManager.h"
#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "heroes/summoning/SummoningManager.h"
#include "localserver/Interceptor.h"
#include "ui/foundation/InputScript.h"

namespace game {
namespace {

TEST(Summons, CanBeMadeByTaps) {
    TestGame game(TestGame::AtHome());
    ui::InputScript player(base::ReadFile("content/resources/input/Summons.taps"));
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    const auto& inventory = ManagerOf<economy::InventoryManager>();
    const auto pulls = [] { return ManagerOf<heroes::SummoningManager>().Summons().back()->Count; };
    const auto gems = [&] { return inventory.GetResource("currency/hc")->Quantity(); };
    // The count and the gems may change in different frames, so this waits for both. The checks
    // below then report whichever is wrong.
    game.RunWhile([&] { return pulls() < 12 || gems() > 150 - 50; });
    EXPECT_EQ(inventory.GetItem("summon/standard/base")->Quantity(), 0);
    EXPECT_EQ(gems(), 150 - 50);
    EXPECT_EQ(pulls(), 12);
}

TEST(Summons, ArePaidOnceAndShownEvenIfThePlayerGivesUpAfterALostResponse) {
    TestGame game(TestGame::AtHome());
    std::atomic<int> calls = 0;
    // The first function lets every request through to the server; the second decides which
    // responses get lost. Only Summon calls are counted, because the path is checked before the
    // increment.
    const localserver::Interceptor away(
        [](const std::string&, localserver::Call&) { return std::nullopt; },
        [&](const std::string& path, const localserver::Call&) {
            return path.ends_with("/Summon") && ++calls <= 2 * 6;
        });
    ui::InputScript player(R"(
then HomeMenuScreen button-summon
then GachaScreen button-summon
then drag GachaSummonsScreen summon-one-draggable to GachaSummonsScreen drop-zone
# Gives up, summons again, and tries again when there is still no response.
then ModalConfirmation StandardButtonRow > 0.25 0.5
then drag GachaSummonsScreen summon-one-draggable to GachaSummonsScreen drop-zone
then ModalConfirmation StandardButtonRow > 0.75 0.5
then GachaOpenScreen action-button-back
)");
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    // Each of the two summons sends 6 calls without a response before the dialog appears. Trying
    // again sends the 13th, which is answered. The count of 1 below shows that the server carried
    // out the summon only once.
    EXPECT_EQ(calls, 2 * 6 + 1);
    EXPECT_EQ(ManagerOf<heroes::SummoningManager>().Summons().front()->Count, 1);
}

}  // namespace
}  // namespace game
