#include <gtest/gtest.h>

#include <algorithm>
#include <mutex>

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
    EXPECT_EQ(inventory.GetItem("summon/standard/base")->Quantity(), 0);
    EXPECT_EQ(inventory.GetResource("currency/hc")->Quantity(), 150 - 50);
    EXPECT_EQ(ManagerOf<heroes::SummoningManager>().Summons().back()->Count, 12);
}

TEST(Summons, AreShownOnceTheNetworkReturns) {
    TestGame game(TestGame::AtHome());
    std::mutex lock;
    std::vector<std::string> nonces;
    const localserver::Interceptor away(
        [&](const std::string& path, localserver::Call& call) -> std::optional<std::string> {
            if (!path.ends_with("/Summon")) return std::nullopt;
            const std::lock_guard guard(lock);
            nonces.push_back(call.Header("zek-nonce"));
            if (nonces.size() > 2 * 6) return std::nullopt;
            throw localserver::Error(grpc::UNAVAILABLE, "the network is away");
        });
    ui::InputScript player(R"(
then HomeMenuScreen button-summon
then GachaScreen button-summon
then drag GachaSummonsScreen summon-one-draggable to GachaSummonsScreen drop-zone
# The player gives up, and does it anew; then he tries again.
then ModalConfirmation StandardButtonRow > 0.25 0.5
then drag GachaSummonsScreen summon-one-draggable to GachaSummonsScreen drop-zone
then ModalConfirmation StandardButtonRow > 0.75 0.5
then GachaOpenScreen action-button-back
)");
    game.EachFrame = [&] { player.Play(game.Application->World().Input); };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    ASSERT_EQ(nonces.size(), 2 * 6 + 1);
    EXPECT_NE(nonces.front(), nonces.back());
    EXPECT_EQ(std::ranges::count(nonces, nonces.back()), 6 + 1);
}

}  // namespace
}  // namespace game
