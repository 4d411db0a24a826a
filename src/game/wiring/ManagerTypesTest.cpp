/*
 * Starts a whole game at home and checks that the social managers deliver a new player's friends
 * with their names and presence.
 */
#include <gtest/gtest.h>

#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "platform/core/Root.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/discord/DiscordManager.h"

namespace game {
namespace {

TEST(ManagerTypes, ANewPlayerHasFriends) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    // Looks up the client anew on each call, since it may not exist yet. Until then the list is
    // empty and the wait goes on.
    const auto friends = [] {
        const auto root = ZEK::CurrentRoot();
        return root ? root->MustGetManagerOfType<social::ISocialListsManager>()
                          .GetList(social::assets::lists::common::LIST_TYPE_FRIENDS)
                          ->Members()
                    : social::MemberList();
    };
    ASSERT_TRUE(game.RunWhile([&] { return friends().size() < 3; }));
    std::map<std::string, bool> playing;
    for (const auto& member : friends()) {
        playing[base::FirstAsync(member->DisplayName()).Get().Name] =
            base::FirstAsync(member->Presence()).Get()->in_this_game();
    }
    // Comparing the whole map also catches an unexpected fourth name. Lennart is a friend who
    // isn't in this game.
    EXPECT_EQ(playing,
              (std::map<std::string, bool>{{"Maya", true}, {"Otis", true}, {"Lennart", false}}));
}

}  // namespace
}  // namespace game
