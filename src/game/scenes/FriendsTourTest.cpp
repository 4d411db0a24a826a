#include <gtest/gtest.h>

#include "base/Files.h"
#include "game/fight/MultiplayerManager.h"
#include "game/platform/ZEK.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "simulation/session/LoopbackRelay.h"
#include "social/discord/DiscordManager.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

TEST(Home, LeadsToFriendsWhoAnswerAndTakeAChallenge) {
    simulation::LoopbackRelay relay;
    relay.Regions = {{"eu", 24}};
    TestGame game(
        {{"FirstGameState", GameStateHome::StateName}, {"Debug", {{"SkipTutorials", true}}}});
    MultiplayerManager::Instance().CreateClient = [&relay] { return relay.CreateClient(); };
    ui::InputScript player(base::ReadFile("content/resources/input/Friends.taps"));
    std::string said;
    base::Subscription listening;
    ASSERT_TRUE(game.RunWhile([&] {
        auto* const discord = FindManager<social::DiscordManager>();
        if (discord && !listening) {
            listening = discord->Chats().IncomingMessages().Subscribe(
                [&](const social::ChatMessagePtr& message) {
                    said += message->From->PlayerId() + ": " + message->Content + "\n";
                });
        }
        player.Play(game.Application->World().Input);
        const auto* const screens = ui::ScreenManager::Instance();
        return !screens || screens->ActiveScreen() != "DuelFighterSelectScreen";
    })) << player.Next();
    EXPECT_TRUE(ManagerOf<social::DiscordManager>().GetActions("ingrid").CanRemoveFriend);
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "ingrid: Do we know each other?\n", said);
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "Ready for a round?\n", said);
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "maya: ", said);
}

}  // namespace
}  // namespace game
