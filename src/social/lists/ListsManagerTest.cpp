/*
 * Runs two whole clients, Ann's and Bob's, against a local server and checks what each one sees of
 * the other's lists and presence. A test makes a call through one client with Wait, and then uses
 * RunUntil to run frames until the effect has reached the other client. Some steps act on the
 * server directly, for players who have no client of their own. Time passes for the presence test
 * through the platform's clock, which it advances by hand.
 */
#include "social/lists/ListsManager.h"

#include <gtest/gtest.h>

#include "base/Operators.h"
#include "base/Text.h"
#include "base/testing/Waiting.h"
#include "localserver/ListsService.h"
#include "localserver/LoginService.h"
#include "localserver/PresenceService.h"
#include "localserver/ProfileService.h"
#include "localserver/players.pb.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/TestClient.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/lists/ListsDebugManager.h"
#include "social/presence/PresenceManager.h"
#include "social/services/lists/game/v1/lists.methods.h"

namespace social {
namespace {

using namespace assets::lists::common;
using namespace assets::presence::common;
using namespace std::chrono_literals;
using platform::CreateManager;

/// Players who know each other through the platform only, without Discord.
struct Platform : platform::TestPlatform {
    // One player's client with its own set of managers. ListsDebugManager is there only to make
    // friends in bulk.
    struct Person : platform::TestPlayer {
        Person(localserver::Server& server, const std::string& id)
            : TestPlayer(
                  server, id,
                  {CreateManager<platform::NotificationsManager>,
                   CreateManager<platform::PlayerProfileManager>, CreateManager<PresenceManager>,
                   CreateManager<ListsManager>, CreateManager<ListsDebugManager>}) {}

        ListsManager& Lists = Get<ListsManager>();
        PresenceManager& Presence = Get<PresenceManager>();

        // Get needs no frames here, because ObservePresence emits the current presence on
        // subscription.
        OnlineStatus StatusOf(const std::string& id) {
            return base::FirstAsync(Presence.ObservePresence(id)).Get()->status();
        }
        // Joins the ids in list order, so comparing the result checks the order too: "bob carl"
        // differs from "carl bob".
        std::string Describe(ListType type) {
            std::vector<std::string> ids;
            for (const auto& member : Lists.GetList(type)->Members()) {
                ids.push_back(member->PlayerId());
            }
            return base::Join(ids, " ");
        }
    };

    // Ann and Bob are members, so both clients exist before this body logs them in. Carl has a
    // profile on the server but no client.
    Platform() {
        Server.Get<localserver::PresenceService>();
        for (const char* id : {"ann", "bob", "carl"}) {
            Server.Players.Run(id, [&](localserver::Player& player) {
                // The name equals the id, which is why a test can expect "bob" as a display name.
                Server.Get<localserver::ProfileService>().Set(player, "name", id);
            });
        }
        LogIn(Ann);
        LogIn(Bob);
    }

    // Updates both clients in each frame and checks the condition after that. A test in which one
    // client has to stand still can't use this, nor Wait, which is built on it.
    void RunUntil(const std::function<bool()>& condition) {
        base::RunFramesUntil([&] {
            Ann.Root->Update();
            Bob.Root->Update();
            return condition();
        });
    }
    template <class T>
    T Wait(base::Task<T> task) {
        RunUntil([&] { return task.IsDone(); });
        // Get also rethrows the exception of a failed call, so tests can catch what a manager
        // throws.
        return task.Get();
    }
    // Starts the call on all managers that take part in a login before it waits for any of them,
    // since they may need frames to finish. This forwards logins and logouts in place of the game.
    void ForAll(Person& person, base::Task<> (platform::LoginCallbacks::*call)()) {
        std::vector<base::AnyTask> calls;
        for (auto* callbacks : person.Root->GetManagersOfType<platform::LoginCallbacks>()) {
            calls.push_back((callbacks->*call)());
        }
        Wait(base::WhenAll(calls));
    }
    void LogIn(Person& person) { ForAll(person, &platform::LoginCallbacks::OnLogin); }
    void LogOut(Person& person) { ForAll(person, &platform::LoginCallbacks::OnLogout); }
    // Each step waits for the state that the next one builds on: Bob can accept once the invite
    // shows up on his side. Ann is checked through the friends list and Bob through the unified
    // one, so both are covered.
    void Befriend() {
        Wait(Ann.Lists.Invite("bob"));
        RunUntil([&] { return Bob.Describe(LIST_TYPE_INVITES) == "ann"; });
        Wait(Bob.Lists.Accept("ann"));
        RunUntil([&] {
            return Ann.Describe(LIST_TYPE_FRIENDS) == "bob" &&
                   Bob.Describe(LIST_TYPE_UNIFIED_FRIENDS) == "ann";
        });
    }

    Person Ann{Server, "ann"}, Bob{Server, "bob"};
};

TEST(ListsManager, UpdatesTheListsOfBothPlayers) {
    Platform test;
    test.Befriend();
    // Checked without running more frames: the request has to be gone by the time the friend
    // appears.
    EXPECT_EQ(test.Ann.Describe(LIST_TYPE_INVITE_REQUESTS), "");
    const auto name = test.Ann.Lists.GetList(LIST_TYPE_FRIENDS)->Members().front()->DisplayName();
    // False means that the name comes from the profile and not from an account outside the game.
    EXPECT_EQ(test.Wait(base::FirstAsync(name)), (MemberDisplayName{"bob", false}));

    test.Wait(test.Bob.Lists.Block("ann"));
    // The block is Bob's call, but it has to take him off Ann's list as well.
    test.RunUntil([&] { return test.Ann.Describe(LIST_TYPE_FRIENDS).empty(); });
    try {
        test.Wait(test.Ann.Lists.Invite("bob"));
        // Reached only if Invite doesn't throw; without it, the test would pass in that case.
        FAIL() << "expected an exception, because he has blocked her";
    } catch (const ListException& error) {
        EXPECT_EQ(error.Error, LISTS_ERROR_TYPE_BLOCKED);
        EXPECT_EQ(error.WhoId, "bob");
    }
    test.Wait(test.Bob.Lists.LockInvites(true));
    // The end of the call alone doesn't show that the flag has arrived in the list, so this waits
    // for it.
    test.RunUntil([&] { return test.Bob.Lists.GetList(LIST_TYPE_INVITES)->Locked(); });
    test.Wait(test.Bob.Get<ListsDebugManager>().MakeDebugFriends(2));
    // Exactly two, so Ann must no longer count as a friend after the block.
    test.RunUntil([&] { return test.Bob.Lists.GetList(LIST_TYPE_FRIENDS)->Members().size() == 2; });
}

TEST(ListsManager, ListsRecentPlayersFirstAndSeparatelyForEachPlayer) {
    Platform test;
    auto& service = test.Server.Get<localserver::ListsService>();
    test.Server.Players.Run("child", [](localserver::Player& player) {
        // One year below the limit, the highest age that still counts as a child.
        player.State<localserver::Account>().set_age(localserver::LoginService::GrownUp - 1);
    });
    // Bob comes first, the child is left out, Carl goes in front of Bob, and then Bob moves back
    // to the front. The result is "bob carl", with Bob listed once.
    for (const char* id : {"bob", "child", "carl", "bob"}) {
        test.Server.Players.Run("ann", [&](localserver::Player& player) {
            service.Add(player, LIST_TYPE_RECENT_PLAYERS, id);
        });
    }
    test.RunUntil([&] { return test.Ann.Describe(LIST_TYPE_RECENT_PLAYERS) == "bob carl"; });
    // A push for a list that isn't kept doesn't change the others.
    test.Server.Players.Run("ann", [&](localserver::Player& player) {
        service.Add(player, LIST_TYPE_UNSPECIFIED, "carl");
        // Sent after the push for the unknown list, so that its arrival is the sign to look at the
        // results.
        service.Add(player, LIST_TYPE_IGNORED, "carl");
    });
    test.RunUntil([&] { return test.Ann.Describe(LIST_TYPE_IGNORED) == "carl"; });
    // Describe dereferences what GetList returns, so an unknown type has to give an empty list and
    // not null.
    EXPECT_EQ(test.Ann.Describe(LIST_TYPE_UNSPECIFIED), "");

    test.LogOut(test.Ann);
    EXPECT_EQ(test.Ann.Describe(LIST_TYPE_RECENT_PLAYERS), "");
    // Holds back the answer to the next GetLists call, so that the logout happens while the login
    // is still fetching.
    const auto release =
        test.Server.HoldNext(social::services::lists::game::v1::ListsServiceMethods::GetLists);
    // Calls this one manager directly. LogIn would wait for the held answer and never return.
    const auto late = test.Ann.Lists.OnLogin();
    test.Wait(test.Ann.Lists.OnLogout());
    release();
    // The overtaken login still has to end, and its late answer must not fill the lists of a
    // player who has logged out.
    test.Wait(late);
    EXPECT_EQ(test.Ann.Describe(LIST_TYPE_RECENT_PLAYERS), "");
    test.LogIn(test.Ann);
    // No RunUntil here: a login ends only when the lists are filled. The server has kept the
    // recent players throughout.
    EXPECT_EQ(test.Ann.Describe(LIST_TYPE_RECENT_PLAYERS), "bob carl");
}

TEST(PresenceManager, AFriendGoesOfflineWhenUpdatesStop) {
    Platform test;
    const auto until = [&](Platform::Person& person, const std::string& id, OnlineStatus status) {
        test.RunUntil([&] { return person.StatusOf(id) == status; });
    };
    // Strangers have no status at all, which differs from being offline.
    EXPECT_EQ(test.Ann.StatusOf("bob"), ONLINE_STATUS_UNSPECIFIED);
    test.Befriend();
    until(test.Ann, "bob", ONLINE_STATUS_ONLINE);
    RichPresence playing;
    playing.set_status("In a mission");
    // Nothing is sent by this call itself; the manager's next updates do that.
    test.Bob.Presence.SetRichPresence(playing);
    test.RunUntil([&] {
        const auto presence = base::FirstAsync(test.Ann.Presence.ObservePresence("bob")).Get();
        return presence->rich_presence().status() == "In a mission";
    });

    // Bob's client has vanished: from now on, only Ann's is updated.
    test.RunUntil([&] { return test.Bob.Root->IsIdle() && test.Ann.Root->IsIdle(); });
    // Kept to compare later, when the same player has gone offline.
    const PresencePtr last = base::FirstAsync(test.Ann.Presence.ObservePresence("bob")).Get();
    // Updates Ann's client only, and several times, because work that is started in one frame may
    // finish in a later one.
    const auto advance = [&](base::Ticks span) {
        test.Clock.Advance(span);
        for (int i = 0; i < 3; ++i) test.Ann.Root->Update();
    };
    advance(90s);
    // 90 seconds without news are still within the time that the server grants a presence.
    EXPECT_EQ(test.Ann.StatusOf("bob"), ONLINE_STATUS_ONLINE);
    // Uses the plain frame loop, because RunUntil would update Bob's client and so renew his
    // presence.
    base::RunFramesUntil([&] {
        advance(1s);
        return test.Ann.StatusOf("bob") == ONLINE_STATUS_OFFLINE;
    });
    EXPECT_EQ(last->status(), ONLINE_STATUS_ONLINE);  // objects that were emitted never change

    until(test.Ann, "bob", ONLINE_STATUS_ONLINE);  // Bob's client is updated again
    // A logout announces itself, so Ann learns of it without the clock being advanced.
    test.LogOut(test.Bob);
    until(test.Ann, "bob", ONLINE_STATUS_OFFLINE);
    test.LogOut(test.Ann);
    // Her own logout makes her forget everybody, so the status is unspecified again and not
    // offline.
    EXPECT_EQ(test.Ann.StatusOf("bob"), ONLINE_STATUS_UNSPECIFIED);
}

}  // namespace
}  // namespace social
