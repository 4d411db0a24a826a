/*
 * Plays scripted taps through the game, starting at home, and checks what became of the player's
 * friendships. The function given to RunWhile does the work of a frame: it plays the next input
 * and tells whether to go on. The results are then read from the DiscordManager, and a failed run
 * prints the step at which the script got stuck.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "game/client/ZEK.h"
#include "game/fight/MultiplayerManager.h"
#include "game/startup/GameTesting.h"
#include "simulation/session/LoopbackRelay.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordManager.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/FriendActionCommands.h"

namespace game {
namespace {

TEST(Home, FriendsAnswerMessagesAndAcceptChallenges) {
    // Declared before the game and so destroyed after it, because the client factory below holds a
    // reference to it.
    simulation::LoopbackRelay relay;
    relay.Regions = {{"eu", 24}};
    TestGame game(TestGame::AtHome());
    MultiplayerManager::Instance().CreateClient = [&relay] { return relay.CreateClient(); };
    ui::InputScript player(base::ReadFile("content/resources/input/Friends.taps"));
    std::string said;
    base::Subscription listening;
    ASSERT_TRUE(game.RunWhile([&] {
        auto* const discord = FindManager<social::DiscordManager>();
        // The manager may not exist in the first frames, so each frame tries again until there is
        // a subscription. This comes before the input is played, so that answers to the first taps
        // are heard too.
        if (discord && !listening) {
            listening = discord->Chats().IncomingMessages().Subscribe(
                [&](const social::ChatMessagePtr& message) {
                    said += message->From->PlayerId() + ": " + message->Content + "\n";
                });
        }
        player.Play(game.Application->World().Input);
        const auto* const screens = ui::ScreenManager::Instance();
        // The run ends when the challenge has led to the fighter selection, not with the last tap.
        // While there is no screen manager yet, it goes on.
        return !screens || screens->ActiveScreen() != "DuelFighterSelectScreen";
    })) << player.Next();
    EXPECT_TRUE(ManagerOf<social::DiscordManager>().GetActions("ingrid").CanRemoveFriend);
    // Each entry in the log starts with the sender's id, so this shows who wrote the line and not
    // only that it arrived.
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "ingrid: Do we know each other?\n", said);
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "Ready for a round?\n", said);
    EXPECT_PRED_FORMAT2(testing::IsSubstring, "maya: ", said);
    const auto recent = ManagerOf<social::DiscordManager>().GetList(
        social::assets::lists::common::LIST_TYPE_RECENT_PLAYERS);
    // The recent players may arrive some frames later, so the test waits for the first of them.
    EXPECT_TRUE(game.RunWhile([&] { return recent->Members().empty(); }));
}

// The order of the steps matters, since rows are tapped by position: after the first player is
// blocked, the same tap at 0.3 0.5 opens the menu of the next one.
TEST(Home, FriendsCanBeAcceptedRemovedAndBlocked) {
    TestGame game(TestGame::AtHome());
    ui::InputScript player(R"(
then HomeMenuScreen bottom-left > 0.9 0.5
then HomePanelsScreen friends
# Blocks Maya, and ends the friendship with Otis.
then FriendsScreen SocialPlayerListItem > 0.3 0.5
then FriendsScreen context-menu > 0.5 0.9
then ModalConfirmation confirmation-modal__confirm-button
then ModalConfirmation confirmation-modal__confirm-button
then FriendsScreen SocialPlayerListItem > 0.3 0.5
then FriendsScreen context-menu > 0.5 0.7
then ModalConfirmation confirmation-modal__confirm-button
# Accepts Sunny.
then FriendsScreen .friends__content .tabs > 0.4 0.5
then FriendsScreen friend-item__friend-request-accept
# Reports Kofi, who was blocked before, and unblocks him.
then FriendsScreen .friends__main > 0.5 0.8
then FriendsScreen .friends__content .tabs > 0.22 0.5
then FriendsScreen SocialPlayerListItem > 0.3 0.5
then FriendsScreen context-menu > 0.5 0.8
then ModalConfirmation confirmation-modal__confirm-button
then ModalConfirmation confirmation-modal__confirm-button
then FriendsScreen friend-item__unblock-button
)");
    // Asks the manager again at each call, because the permitted actions change with every step of
    // the script.
    const auto actions = [](const char* id) {
        return ManagerOf<social::DiscordManager>().GetActions(id);
    };
    ASSERT_TRUE(game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        // Goes on after the last tap until the unblocking has taken effect, as the end of the
        // script doesn't mean that the change has arrived.
        return !player.Next().empty() || actions("kofi").CanUnblock;
    })) << player.Next();
    // The permitted actions reveal the relationship: who can be unblocked is blocked, who can be
    // added is no longer a friend, and who can be removed has become one.
    EXPECT_TRUE(actions("maya").CanUnblock);
    EXPECT_TRUE(actions("otis").CanAddFriend);
    EXPECT_TRUE(actions("sunny").CanRemoveFriend);
    EXPECT_TRUE(ui::FriendActionCommands::IsPlayerReported("kofi"));
}

}  // namespace
}  // namespace game
