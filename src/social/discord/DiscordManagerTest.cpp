/*
 * Drives simulated game clients against a local game server and a simulated Discord network, and
 * checks what each player's DiscordManager then shows. A typical test logs players in, calls a
 * method on one client, waits for that call, and then runs the whole simulation until the other
 * client shows the effect. The server, the Discord accounts and the clock belong to the
 * TestDiscord of the test, so one test can't influence the relationships of another. Refusals,
 * held replies and handlers act on later requests and must be installed before the step that they
 * are meant to hit. Delays pass only when a test advances the clock.
 */
#include "social/discord/DiscordManager.h"

#include <gtest/gtest.h>

#include "base/TestFolder.h"
#include "base/Text.h"
#include "localserver/Interceptor.h"
#include "localserver/InvitesService.h"
#include "localserver/ListsService.h"
#include "localserver/PackConfig.h"
#include "localserver/ProfileService.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/discord/DiscordExceptions.h"
#include "social/discord/DiscordTesting.h"
#include "social/lists/ISocialListsDebugManager.h"
#include "social/services/discord/game/v1/discord.methods.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/profile/game/v1/playerprofile.methods.h"

namespace social {
namespace {

using namespace assets::lists::common;
using namespace std::chrono_literals;
using localserver::discord::Request;
using Network = localserver::DiscordNetwork;

/// Lists the members of all lists that aren't empty, in the form "friends: a b; invites: c".
std::string Describe(const DiscordManager& discord) {
    // The order of this table is the order of the output, and expected strings depend on it. Lists
    // that are missing here, such as the recent players and the unified invites, have to be
    // checked separately.
    static const std::pair<ListType, const char*> lists[] = {
        {LIST_TYPE_FRIENDS, "friends"},
        {LIST_TYPE_INVITES, "invites"},
        {LIST_TYPE_BLOCKED, "blocked"},
        {LIST_TYPE_INVITE_REQUESTS, "requests"},
        {LIST_TYPE_EXTERNAL_FRIENDS, "external friends"},
        {LIST_TYPE_EXTERNAL_FRIENDS_INVITES, "external invites"},
        {LIST_TYPE_EXTERNAL_REQUESTS, "external requests"}};
    std::vector<std::string> parts;
    for (const auto& [type, name] : lists) {
        std::vector<std::string> members;
        for (const auto& member : discord.GetList(type)->Members()) {
            const auto account = member->ExternalAccount();
            // Somebody known only from Discord has no player id and appears under the name of the
            // account. The account is read only in that case, so members with a player id don't
            // need one.
            members.push_back(member->PlayerId().empty() ? account->Username : member->PlayerId());
        }
        // The parentheses matter: name is a plain pointer, so the text after it has to become a
        // std::string first. Two friends give "friends: maya otis", while an empty list leaves no
        // trace, and a client without any relationships yields "".
        if (!members.empty()) parts.push_back(name + (": " + base::Join(members, " ")));
    }
    return base::Join(parts, "; ");
}

// Subscribes anew on each call and takes the first value it gets, so that a condition that is
// polled by RunUntil sees the current presence each time.
PresencePtr Latest(const base::Observable<PresencePtr>& presence) {
    return base::FirstAsync(presence).Get();
}

// Follows one friendship through request, acceptance, presence, two changes of account and a
// block, with both sides checked after most steps. Each stage starts from the relationship that
// the previous one left.
TEST(DiscordManager, TwoPlayersBecomeFriends) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    // Compares the whole description, not just one list. "friends: bob" therefore also proves that
    // Bob is gone from the requests.
    const auto until = [&](auto& person, const std::string& lists) {
        test.RunUntil([&] { return Describe(person.Discord) == lists; });
    };

    // Wait only covers Ann's own call. Bob's client hears of the invite separately, so both lists
    // are awaited before he accepts.
    test.Wait(ann.Discord.Invite("bob"));
    until(ann, "requests: bob");
    until(bob, "invites: ann");
    test.Wait(bob.Discord.Accept("ann"));
    until(ann, "friends: bob");
    until(bob, "friends: ann");

    assets::presence::common::RichPresence playing;
    playing.set_status("In the menus");
    ann.Discord.SetRichPresence(playing);
    test.Wait(ann.Discord.UpdatePresence());
    // Ann's upload has finished here, but Bob's client receives the presence on its own time,
    // hence the polling.
    test.RunUntil([&] {
        const auto presence = Latest(bob.Discord.ObservePresence("ann"));
        return presence->in_this_game() && presence->rich_presence().status() == "In the menus";
    });

    // With another account, Ann is still the same player, and Bob's friend.
    std::vector<MemberIdentityChange> changes;
    // The handler writes into changes by reference, so changes is declared first and outlives the
    // subscription. Subscribing before the account is linked ensures that the first change is
    // recorded.
    const auto listening = bob.Discord.IdentityChanges().Subscribe(
        [&](const MemberIdentityChange& change) { changes.push_back(change); });
    // The id has to be read now, because after linking LocalUserDiscordId returns that of the
    // other account.
    const std::string provisional = std::to_string(ann.Discord.LocalUserDiscordId());
    test.Wait(ann.Discord.LinkAccount());
    // Two clients are involved: Ann's must have switched, and Bob's must have noticed. Only when
    // the size is 1 may changes[0] be read.
    test.RunUntil([&] { return ann.Discord.LocalAccountLinked() && changes.size() == 1; });
    const std::string linked = std::to_string(ann.Discord.LocalUserDiscordId());
    EXPECT_EQ(changes[0],
              (MemberIdentityChange{"ann", provisional, linked, MemberIdentityChangeKind::Merged}));
    // The friendship has to survive the merge on both sides, under the same player ids.
    until(ann, "friends: bob");
    until(bob, "friends: ann");

    test.Wait(ann.Discord.UnlinkAccount());
    // The count includes the earlier merge, so the size is 2 and the unlinking is found at index
    // 1.
    test.RunUntil([&] { return !ann.Discord.LocalAccountLinked() && changes.size() == 2; });
    EXPECT_EQ(changes[1].Kind, MemberIdentityChangeKind::Unlinked);
    until(ann, "friends: bob");
    until(bob, "friends: ann");

    test.Wait(ann.Discord.Block("bob"));
    until(ann, "blocked: bob");
    // Bob isn't shown that he is blocked. He merely loses Ann as a friend, which leaves all his
    // described lists empty.
    until(bob, "");
    // Wait until the server knows about the block, too.
    test.RunUntil([&] { return ann.Discord.IsIdle(); });
    EXPECT_THROW(test.Wait(bob.Discord.Invite("ann")), ListException);
}

// Ann names Bob by his player id while his Discord account changes between her actions. Rejecting
// and unblocking must reach the account that he has now, not the one that the relationship began
// with.
TEST(DiscordManager, PlayersCanBeRejectedAndUnblockedAfterTheyChangeAccounts) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    const auto until = [&](const std::string& lists) {
        // Waiting for the idle state as well keeps work of one step from running on into the next.
        test.RunUntil([&] { return Describe(ann.Discord) == lists && ann.Discord.IsIdle(); });
    };
    // Waits for both ends: Bob's client must use the new account, and Ann's client must resolve
    // "bob" to the same id. Without the second condition, her next call could still go to the old
    // account.
    const auto untilKnown = [&](bool isLinked) {
        test.RunUntil([&] {
            return bob.Discord.LocalAccountLinked() == isLinked &&
                   ann.Discord.Players().FetchDiscordId("bob").Get() ==
                       bob.Discord.LocalUserDiscordId();
        });
    };
    // The invite comes from the first account, but it is rejected after Bob has switched to the
    // linked one.
    test.Wait(bob.Discord.Invite("ann"));
    until("invites: bob");
    test.Wait(bob.Discord.LinkAccount());
    untilKnown(true);
    test.Wait(ann.Discord.Reject("bob"));
    until("");

    // The opposite direction: Bob is blocked under the linked account and unblocked after he has
    // returned to the other one.
    test.Wait(ann.Discord.Block("bob"));
    until("blocked: bob");
    test.Wait(bob.Discord.UnlinkAccount());
    untilKnown(false);
    test.Wait(ann.Discord.Unblock("bob"));
    until("");
}

// Counts the additions to the unified list of invites while the receiver's own account changes
// twice. A list that was emptied and filled again would count Bob a second time.
TEST(DiscordManager, FriendRequestsArriveOnlyOnceDespiteANewAccount) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    int arrived = 0;
    // The comparison adds 1 for a member and 0 for null, so that a notification without a member
    // isn't counted.
    const auto listening =
        ann.Discord.GetList(LIST_TYPE_UNIFIED_FRIENDS_INVITES)
            ->MemberAddedObservable()
            .Subscribe([&](const MemberPtr& member) { arrived += member != nullptr; });
    test.Wait(bob.Discord.Invite("ann"));
    test.RunUntil([&] { return arrived == 1; });
    // Links in the first round and unlinks in the second, so each kind of switch is covered with
    // the same pending invite.
    for (const bool isLinked : {true, false}) {
        test.Wait(isLinked ? ann.Discord.LinkAccount() : ann.Discord.UnlinkAccount());
        test.RunUntil(
            [&] { return ann.Discord.LocalAccountLinked() == isLinked && ann.Discord.IsIdle(); });
        EXPECT_EQ(Describe(ann.Discord), "invites: bob");
    }
    // Checked after both rounds, when the client has become idle, so a late second arrival would
    // be included.
    EXPECT_EQ(arrived, 1);
}

TEST(DiscordManager, ANewPlayerHasTheFriendsOfTheContent) {
    // Declared before the TestDiscord and therefore destroyed after it, so the folder outlives the
    // server that loads from it.
    const base::TestFolder folder;
    localserver::PackConfig("content", folder.Path());
    TestDiscord test;
    // The configuration has to be loaded before the login, as the lists are expected to be
    // complete as soon as the login is done.
    test.Assets.Load(folder.Path() / "server/config");
    auto& me = test.LogIn("me");
    // Maya and Lennart are friends in the game and on Discord, so they appear twice. Otis is a
    // friend only in the game, Priya only on Discord.
    EXPECT_EQ(Describe(me.Discord),
              "friends: maya otis lennart; invites: sunny; blocked: kofi; "
              "external friends: maya priya lennart");
    test.Wait(me.Discord.Invite("ingrid"));  // she accepts by herself
    test.RunUntil([&] { return me.Discord.GetActions("ingrid").CanRemoveFriend; });
}

TEST(DiscordManager, WithoutDiscordOnlyThePlatformsListsAreUsed) {
    TestDiscord test;
    // With an empty factory no client for Discord can be created. It is replaced after TestDiscord
    // has been set up and before anybody logs in.
    DiscordClient::SetFactory({});
    auto& ann = test.Add("ann");
    test.Add("bob");
    test.Add("dan");
    // Puts Dan on the platform's list directly on the server, before Ann's login, because no
    // Discord client could do it for her.
    test.Server.Players.Run("ann", [&](localserver::Player& player) {
        auto& lists = test.Server.Get<localserver::ListsService>();
        lists.Add(player, LIST_TYPE_BLOCKED, "dan");
    });
    test.Wait(ann.Discord.OnLogin());
    EXPECT_TRUE(ann.Discord.GetActions("dan").CanUnblock);
    // Dan's block shows in the possible actions but not in these lists: GetActions takes the
    // platform's list into account, while the list of type LIST_TYPE_BLOCKED here stays empty.
    EXPECT_EQ(Describe(ann.Discord), "");
    EXPECT_THROW(test.Wait(ann.Discord.Invite("bob")), DiscordNotAvailableException);
    EXPECT_THROW(test.Wait(ann.Discord.LinkAccount()), DiscordNotAvailableException);
    // The actions describe the relationship, not whether Discord is available. Bob can be added in
    // principle, even though the invite has just failed.
    EXPECT_TRUE(ann.Discord.GetActions("bob").CanAddFriend);
}

/// Checks pairs of relationships, the lists that they lead to, and the possible actions.
TEST(DiscordManager, ListsPlayersByTheirInGameAndDiscordRelationship) {
    using enum Network::RelationshipType;
    struct Case {
        const char* Name;
        // Plain integers, so that the table can also hold a number such as 6 that it doesn't take
        // from the enum.
        int OnDiscord, InGame;
        // Whether the account belongs to a player of the game. If not, the member has no player id
        // and is listed by the account's name.
        bool Plays;
        const char* Lists;
        const char* Actions;  ///< add, remove, block, unblock, message (while away)
    };
    // The two relationships are independent, and a block on either side decides the actions.
    // "pest" is blocked on Discord but a friend in the game: he is listed only as blocked, and
    // "---u-" leaves only unblocking. "bully" is the reverse and stays an external friend as well,
    // yet the actions are the same. The unknown number 6 of "stranger" counts as no relationship,
    // so he can be added.
    const Case cases[] = {
        {"friend", Friend, Friend, true, "friends: friend; external friends: friend", "-rb-m"},
        {"gamer", None, Friend, true, "friends: gamer", "-rb-m"},
        {"outsider", Friend, None, false, "external friends: outsider", "-rb-m"},
        {"fan", None, PendingIncoming, true, "invites: fan", "--b--"},
        {"idol", PendingOutgoing, None, true, "external requests: idol", "--b--"},
        {"pest", Blocked, Friend, true, "blocked: pest", "---u-"},
        {"bully", Friend, Blocked, true, "blocked: bully; external friends: bully", "---u-"},
        {"stranger", None, 6, true, "", "a-b--"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.Name);
        TestDiscord test;
        auto& me = test.LogIn("me");
        // The network and both accounts are new in each round, so no relationship is left over
        // from the previous case.
        const uint64_t self = me.Discord.LocalUserDiscordId(), other = test.Users.Add(one.Name);
        // Accounts of players carry the player id twice: in the network's own record and as a
        // prefixed id issued by the provider, which is the part that belongs to the visible user.
        test.Users.Edit(other, [&](Network::Account& account) {
            if (!one.Plays) return;
            account.set_player_id(one.Name);
            account.mutable_user()->add_provider_issued_user_ids(std::string("trov:") + one.Name);
        });
        // Written straight into the account, since combinations like a friend who is blocked on
        // the other level are easier to set than to reach through calls.
        test.Users.Edit(self, [&](Network::Account& account) {
            auto& relationship = (*account.mutable_relationships())[other];
            relationship.set_discord_type(one.OnDiscord);
            relationship.set_game_type(one.InGame);
        });
        // The bare index expression is enough: it inserts an entry with default values, so that
        // the other account has a relationship to this one, too.
        test.Users.Edit(
            other, [&](Network::Account& account) { (*account.mutable_relationships())[self]; });
        // The lists can't tell when the edits have arrived, because "stranger" is expected in none
        // of them. The session's members contain him all the same.
        test.RunUntil([&] {
            const auto session = me.Discord.Session();
            return session->Members.contains(other) && me.Discord.IsIdle();
        });
        EXPECT_EQ(Describe(me.Discord), one.Lists);
        // Looks the member up by Discord id, because "outsider" has no player id to ask for.
        const auto actions =
            me.Discord.GetActions(me.Discord.Players().GetMember(*me.Discord.Session(), other));
        // One letter for each action, in a fixed order, with a dash where it isn't possible. A
        // friend who is away gives "-rb-m": he can be removed, blocked and sent a message, but
        // neither added nor unblocked.
        const std::string allowed = {actions.CanAddFriend ? 'a' : '-',
                                     actions.CanRemoveFriend ? 'r' : '-',
                                     actions.CanBlock ? 'b' : '-', actions.CanUnblock ? 'u' : '-',
                                     actions.CanMessage ? 'm' : '-'};
        EXPECT_EQ(allowed, one.Actions) << actions.Snapshot.ToString();
    }
}

// Covers three kinds of errors: one that means the goal is already reached, one that imposes a
// waiting time, and a player who can't be blocked.
TEST(DiscordManager, ReportsErrorsOfDiscord) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    test.LogIn("bob");
    // Prepares the answer to the next change of a friendship only; requests after that are handled
    // normally. The waiting time is given in seconds, so 2.5 becomes 2500ms.
    const auto refuse = [&](int code, double retryAfter) {
        Network::Answer answer;
        answer.set_error_type(static_cast<int>(DiscordErrorType::HTTPError));
        answer.set_error_code(code);
        answer.set_retry_after(retryAfter);
        test.Users.RefuseNext(Request::kChangeFriendship, answer);
    };
    // Being friends already is what the invite was for, so the call must succeed despite the
    // error.
    refuse(DiscordErrorCodes::AlreadyFriends, 0);
    test.Wait(ann.Discord.Invite("bob"));

    refuse(1, 2.5);
    EXPECT_THROW(test.Wait(ann.Discord.Invite("bob")), DiscordOperationFailedException);
    // Only one refusal was prepared, so a request that was really sent would succeed and reach
    // FAIL. The exception has to come from the client itself. As the clock hasn't moved, the full
    // 2500ms are left.
    try {
        test.Wait(ann.Discord.Invite("bob"));
        FAIL() << "the call must not be sent";
    } catch (const DiscordRateLimitedException& error) {
        EXPECT_EQ(error.RetryAfter, 2500ms);
    }
    test.Wait(ann.Discord.Block("bob"));  // other operations aren't affected
    test.Wait(ann.Discord.Unblock("bob"));
    // Advances by exactly the waiting time, which shows that the limit has ended at that moment
    // and not just later.
    test.Clock.Advance(2500ms);
    test.Wait(ann.Discord.Invite("bob"));

    // This player is added but never logs in. Blocking him is an error, while unblocking him has
    // nothing to undo and succeeds.
    test.Add("nobody");
    EXPECT_THROW(test.Wait(ann.Discord.Block("nobody")), base::ArgumentError);
    test.Wait(ann.Discord.Unblock("nobody"));
}

TEST(DiscordManager, ARefusalNamesThePlayerWhoseListIsFull) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    test.LogIn("bob");
    // The order counts. In the first round only Bob's list is full. It isn't emptied afterwards,
    // so in the second round both are full, and the error has to name Ann, who sends the invite.
    for (const std::string full : {"bob", "ann"}) {
        test.Server.Players.Run(full, [](localserver::Player& player) {
            auto& link = player.State<localserver::discord::Link>();
            // The limit goes by the number of entries, so the same name can be repeated until it
            // is reached.
            while (link.friends_size() < localserver::DiscordService::MaxFriends) {
                link.add_friends("somebody");
            }
        });
        try {
            test.Wait(ann.Discord.Invite("bob"));
            // Unlike FAIL, this doesn't leave the test, so the second round still runs.
            ADD_FAILURE() << full;
        } catch (const ListException& error) {
            EXPECT_EQ(error.WhoId, full);
        }
    }
}

// Ann's client knows an account id for Bob that no longer exists on the server. The invite must
// end in a ListException rather than in success.
TEST(DiscordManager, DeletedAccountsCantBeBefriended) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    test.LogIn("bob");
    EXPECT_NE(ann.Discord.Players().FetchDiscordId("bob").Get(), 0);  // the profile is now cached
    test.Server.Players.Run("bob", [&](localserver::Player& player) {
        test.Server.Get<localserver::DiscordService>().Leave(player);
        player.Reset();
    });
    EXPECT_THROW(test.Wait(ann.Discord.Invite("bob")), ListException);
}

// Ann's client first loads a profile from before Bob's first login and then misses the update. The
// invite has to find his account nevertheless.
TEST(DiscordManager, APlayerCanBeInvitedEvenIfTheKnownProfileIsOlderThanTheAccount) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    auto& bob = test.Add("bob");
    // An assertion, because without the early copy of the profile the rest would not test
    // anything.
    ASSERT_TRUE(test.Wait(ann.Get<platform::PlayerProfileManager>().GetPlayerAsync("bob")));
    test.Wait(ann.Get<platform::NotificationsManager>().OnLogout());  // Ann misses the change
    test.LogIn(bob);
    test.Wait(ann.Discord.Invite("bob"));
    test.RunUntil([&] { return Describe(bob.Discord) == "invites: ann"; });
}

TEST(DiscordManager, KeepsTheListsDuringARelogin) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    test.Wait(ann.Discord.Invite("bob"));
    test.RunUntil([&] { return Describe(ann.Discord) == "requests: bob"; });
    int changes = 0;
    // Skip(1) drops the members that are delivered on subscribing, so the counter only rises with
    // real changes.
    const auto listening =
        ann.Discord.GetList(LIST_TYPE_INVITE_REQUESTS)->MembersObservable().Skip(1).Subscribe([&] {
            ++changes;
        });
    // Logs the same client in again without a logout. Emptying the list and filling it again would
    // notify the subscriber, so a count of 0 means that the list stayed as it was.
    test.LogIn(ann);
    EXPECT_EQ(changes, 0);
    // Later changes are still received.
    test.Wait(bob.Discord.Accept("ann"));
    test.RunUntil([&] { return Describe(ann.Discord) == "friends: bob"; });
}

// While the client can't find out which player belongs to an account, its list of friends is
// incomplete, and uploading it would give the server a wrong list. The upload has to wait until
// the lookup succeeds.
TEST(DiscordManager, DoesNotUploadIncompleteLists) {
    using namespace services::discord::game::v1;
    TestDiscord test;
    auto& ann = test.Add("ann");
    // Asking the server for the account gives Ann a Discord id before she logs in, so that the
    // friendship already exists at her first login.
    const uint64_t annsId = test.Server.Players.Run(
        "ann", [&](localserver::Player& player) { return test.Service.AccountOf(player); });
    const uint64_t bobsId = test.Users.Add("bob", "bob");
    // A friendship takes two steps, a request from one account and the acceptance from the other,
    // in this order.
    test.Users.Befriend(annsId, Network::RequestInGame, bobsId);
    test.Users.Befriend(bobsId, Network::AcceptInGame, annsId);
    // Without the issued id, the account itself doesn't reveal that it is Bob's. The client has to
    // ask through FetchPlayers.
    test.Users.Edit(bobsId, [](Network::Account& account) {
        account.mutable_user()->clear_provider_issued_user_ids();
    });
    const std::string service = "social.services.discord.game.v1.DiscordService";
    std::atomic<bool> fails = true;
    std::atomic<int> stored = 0;
    test.Server.Handle(DiscordServiceMethods::FetchPlayers,
                       [&](const FetchPlayersRequest&, localserver::Player&) {
                           if (fails) throw localserver::BadRequest("not now");
                           FetchPlayersResponse response;
                           response.add_players()->set_discord_id(bobsId);
                           // Index 0 is the entry that was added in the line above; this completes
                           // it.
                           response.mutable_players(0)->set_player_id("bob");
                           return response;
                       });
    test.Server.Handle(DiscordServiceMethods::StoreGameFriends,
                       [&](const StoreGameFriendsRequest& request, auto&) {
                           // A correct upload with one friend counts 1 and any other 100. The
                           // final value of 1 thus excludes both a wrong list and a repeated
                           // upload, which would give at least 2.
                           stored += request.player_ids_size() == 1 ? 1 : 100;
                           return StoreGameFriendsResponse();
                       });
    test.LogIn(ann);
    EXPECT_EQ(stored, 0);
    // Cleared before the clock moves, so that the retry that then becomes due succeeds.
    fails = false;
    test.Clock.Advance(30s);
    test.RunUntil([&] { return stored > 0; });
    EXPECT_EQ(stored, 1);
    EXPECT_EQ(Describe(ann.Discord), "friends: bob");
}

// Here the first upload after the block is refused, and the client must send the list again by
// itself.
TEST(DiscordManager, RetriesUploadingTheBlockedPlayers) {
    using namespace services::discord::game::v1;
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    test.LogIn("bob");
    std::atomic<bool> fails = true, isBlocked = false;
    // Installed after the logins, so that no upload during a login can use up the single failure.
    test.Server.Handle(DiscordServiceMethods::StoreGameFriends,
                       [&](const StoreGameFriendsRequest& request, localserver::Player&) {
                           // exchange returns the old value, so only the first request sees true
                           // and fails.
                           if (fails.exchange(false)) throw localserver::BadRequest("not now");
                           isBlocked = request.blocked_player_ids_size() == 1;
                           return StoreGameFriendsResponse();
                       });
    test.Wait(ann.Discord.Block("bob"));
    // The condition also drives the clock. Once the failure has happened and Ann's client has
    // nothing left to do, each poll adds a second, so the test needn't know how long the client
    // waits before it retries.
    test.RunUntil([&] {
        if (!fails && ann.Root->IsIdle()) test.Clock.Advance(1s);
        // The explicit load makes the lambda return a bool; an atomic can't be copied out of it.
        return isBlocked.load();
    });
}

// The server refuses Bob's profile at first. He must still appear in the lists, and his profile
// must follow later.
TEST(DiscordManager, ListsPlayersEvenIfTheirProfilesCannotBeLoaded) {
    using namespace zek::services::profile::game::v1;
    TestDiscord test;
    auto& ann = test.Add("ann");
    const uint64_t annsId = test.Server.Players.Run("ann", [&](localserver::Player& player) {
        // Bob is both a recent player on the platform and a friend on Discord, so lists from both
        // sources are covered.
        test.Server.Get<localserver::ListsService>().Add(player, LIST_TYPE_RECENT_PLAYERS, "bob");
        return test.Service.AccountOf(player);
    });
    const uint64_t bobsId = test.Users.Add("bob", "bob");
    test.Users.Befriend(annsId, Network::RequestInGame, bobsId);
    test.Users.Befriend(bobsId, Network::AcceptInGame, annsId);
    std::atomic<bool> fails = true;
    test.Server.Handle(ProfileServiceMethods::Lookup,
                       [&](const LookupRequest& request, localserver::Player&) {
                           // Only the first id of a request is looked at, and the answer is a
                           // profile with nothing but this id.
                           const std::string& player = request.entity_i_ds(0);
                           if (player == "bob" && fails) throw localserver::BadRequest("not now");
                           LookupResponse response;
                           response.add_profiles()->set_entity_i_d(player);
                           return response;
                       });
    test.LogIn(ann);
    EXPECT_EQ(Describe(ann.Discord), "friends: bob");
    // Checked by itself because Describe leaves this list out.
    EXPECT_EQ(ann.Discord.GetList(LIST_TYPE_RECENT_PLAYERS)->Members().size(), 1);
    fails = false;
    test.Clock.Advance(30s);
    test.RunUntil(
        [&] { return ann.Get<platform::PlayerProfileManager>().GetPlayer("bob") != nullptr; });
}

// The same client is used by Ann and then by Eve, so anything that it still remembers of Ann would
// be published in Eve's name.
TEST(DiscordManager, TheNextPlayerHasHisOwnPresence) {
    TestDiscord test;
    auto& person = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    assets::presence::common::RichPresence playing;
    playing.set_status("In a duel");
    person.Discord.SetRichPresence(playing);
    test.LogOut(person);

    // Creates Eve on the server only. Her name is set there, so that the account can receive it
    // once her profile is loaded.
    const uint64_t evesId = test.Server.Players.Run("eve", [&](localserver::Player& player) {
        test.Server.Get<localserver::ProfileService>().Set(player, "name", "eve");
        return test.Service.AccountOf(player);
    });
    test.Users.Befriend(evesId, Network::RequestInGame, bob.Discord.LocalUserDiscordId());
    test.Users.Befriend(bob.Discord.LocalUserDiscordId(), Network::AcceptInGame, evesId);
    person.PlayAs("eve");
    test.Wait(person.Discord.OnLogin());  // before the profile has been loaded
    PresencePtr seen;
    // Waiting until the client is idle gives a late upload of the old status time to show up
    // before it is checked.
    test.RunUntil([&] {
        seen = Latest(bob.Discord.ObservePresence("eve"));
        return seen->in_this_game() && person.Discord.IsIdle();
    });
    EXPECT_EQ(seen->rich_presence().status(), "");
    // The login came before the profile, so the name has to be passed on to the account
    // afterwards.
    EXPECT_EQ(test.Users.Get(evesId).user().display_name(), "eve");
}

// The network itself must refuse such names, whatever the client's own code does before it sends
// them.
TEST(DiscordManager, AClientCannotChooseANameWithMarkup) {
    TestDiscord test;
    const auto session = test.LogIn("ann").Discord.Session();
    // Markup, a line break and excessive length, followed by the one name that is accepted. The
    // third consists of letters only, so its 33 characters are the sole reason to refuse it.
    const std::string names[] = {"<b>ann</b>", "an\nn", std::string(33, 'a'), "Ann 1"};
    for (const std::string& name : names) {
        // Calls the session's client directly, past the DiscordManager. A refusal is part of the
        // result here and isn't thrown.
        const auto renamed = test.Wait(session->Client->UpdateProvisionalAccountDisplayName(name));
        EXPECT_EQ(renamed.IsSuccessful(), name == "Ann 1") << name;
    }
}

// The setting travels through Bob's public profile, which Ann's client must already know and then
// keep up to date.
TEST(DiscordManager, OtherPlayersSeeWhoTakesNoRequests) {
    TestDiscord test;
    auto& profiles = test.LogIn("ann").Get<platform::PlayerProfileManager>();
    auto& bob = test.LogIn("bob");
    test.Wait(profiles.GetPlayerAsync("bob"));
    for (const bool isLocked : {true, false}) {
        test.Wait(bob.Discord.LockInvites(isLocked));
        test.RunUntil([&] {
            const auto profile = profiles.GetPlayer("bob");
            // A reference into the profile, which the local variable above keeps for the duration
            // of the check.
            const auto& details = profile->details().fields();
            const auto found = details.find("block_incoming_requests");
            // The field has to be present even for false. Otherwise a missing entry could pass for
            // an unlocked player in the second round.
            return found != details.end() && found->second.bool_value() == isLocked;
        });
    }
}

// Plays through the life of invites to a lobby: accepted, cancelled by a change of lobby, kept or
// cancelled across a lost connection, declined, and prevented by a lock.
TEST(DiscordManager, InvitesFriendsToThePlayersActivity) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    test.Users.Befriend(ann.Discord.LocalUserDiscordId(), Network::RequestInGame,
                        bob.Discord.LocalUserDiscordId());
    test.Users.Befriend(bob.Discord.LocalUserDiscordId(), Network::AcceptInGame,
                        ann.Discord.LocalUserDiscordId());
    test.RunUntil([&] { return Describe(bob.Discord) == "friends: ann"; });
    // Moves Ann to another lobby and returns when the presence has been uploaded. The local
    // activity exists until then.
    const auto play = [&](const std::string& lobby) {
        assets::presence::common::Activity activity;
        activity.set_join_id(lobby);
        ann.Discord.SetActivity(&activity);
        test.Wait(ann.Discord.UpdatePresence());
    };
    // Returns both ends of one invite, Ann's object and Bob's. It takes the first invite that Bob
    // has, so his earlier ones must be settled before the next call; otherwise it could return an
    // old one.
    const auto invite = [&] {
        const auto sent = test.Wait(ann.Discord.SendInvite("bob", "Up for a duel?"));
        EXPECT_EQ(sent->To(), "bob");
        const auto received = bob.Discord.ReceivedInvitesAsObservable();
        test.RunUntil([&] { return !base::FirstAsync(received).Get().empty(); });
        return std::pair(sent, base::FirstAsync(received).Get().front());
    };
    using modes::InviteState;

    play("lobby-1");
    const auto [sent, received] = invite();
    EXPECT_EQ(received->From(), "ann");
    const auto response = test.Wait(bob.Discord.AcceptInvite(received));
    EXPECT_EQ(response.LobbyID, "lobby-1");
    EXPECT_EQ(received->State(), InviteState::Accepted);
    // An invite can be accepted once. The second attempt finds it settled and is refused.
    EXPECT_THROW(test.Wait(bob.Discord.AcceptInvite(received)), modes::InviteExpiredException);

    play("lobby-2");  // nobody can join the first lobby any more
    // No waiting is needed on the sender's side: Ann's object has changed by the time the presence
    // is uploaded. Bob's copy further down has to be polled.
    EXPECT_EQ(sent->State(), InviteState::Cancelled);
    const auto [late, withdrawn] = invite();
    play("lobby-3");
    test.RunUntil([&] { return withdrawn->State() == InviteState::Cancelled; });

    const auto [open, challenge] = invite();
    // The same invite serves both rounds, so the round in which it survives must come first; a
    // cancelled one couldn't become pending again.
    for (const bool endsMeanwhile : {false, true}) {
        test.Users.Cut(bob.Discord.LocalUserDiscordId());
        // Repeats a harmless call until it fails, which shows that Bob's client has noticed the
        // cut.
        while (test.Wait(bob.Discord.Session()->Client->UpdateRichPresence({})).IsSuccessful()) {
        }
        // Ann changes lobbies while Bob is away, so he can learn of the cancellation only when he
        // comes back.
        if (endsMeanwhile) play("lobby-4");
        bool isBack = false;
        // Subscribed before the clock is advanced, so that the sign-in that follows can't be
        // missed.
        const auto reconnecting = bob.Discord.Chats().SignedIn().Subscribe([&] { isBack = true; });
        test.Clock.Advance(1s);
        test.RunUntil([&] { return isBack; });
        EXPECT_EQ(challenge->State(),
                  endsMeanwhile ? InviteState::Cancelled : InviteState::Pending);
    }

    const auto [unwanted, refused] = invite();
    test.Wait(bob.Discord.RejectInvite(refused));
    // The refusal takes its way back to Ann's object, after which she has no open invites left.
    test.RunUntil([&] { return unwanted->State() == InviteState::Declined; });
    EXPECT_TRUE(base::FirstAsync(ann.Discord.InvitesAsObservable()).Get().empty());

    test.Wait(bob.Discord.LockInvites(true));
    // Ann may still send the invite, but it is declined without Bob ever seeing it.
    const auto prevented = test.Wait(ann.Discord.SendInvite("bob", "Up for a duel?"));
    test.RunUntil([&] { return prevented->State() == InviteState::Declined; });
    EXPECT_TRUE(base::FirstAsync(bob.Discord.ReceivedInvitesAsObservable()).Get().empty());
}

TEST(DiscordManager, AnInviteIsDeliveredWhenThePlayerStartsTheGame) {
    TestDiscord test;
    auto& bob = test.Add("bob");
    const uint64_t bobsId = test.Server.Players.Run(
        "bob", [&](localserver::Player& player) { return test.Service.AccountOf(player); });
    // Ann logs in last, so that her game doesn't remember Bob's profile without his account.
    auto& ann = test.LogIn("ann");
    test.Users.Befriend(ann.Discord.LocalUserDiscordId(), Network::RequestInGame, bobsId);
    test.Users.Befriend(bobsId, Network::AcceptInGame, ann.Discord.LocalUserDiscordId());
    assets::presence::common::Activity activity;
    activity.set_join_id("lobby");
    ann.Discord.SetActivity(&activity);
    test.Wait(ann.Discord.UpdatePresence());
    EXPECT_TRUE(test.Wait(ann.Discord.SendInvite("bob", "Up for a duel?")));
    test.LogIn(bob);
    // Read without polling: the invite must be there as soon as the login has finished.
    const auto received = base::FirstAsync(bob.Discord.ReceivedInvitesAsObservable()).Get();
    // An assertion, as the next line reads the first element.
    ASSERT_EQ(received.size(), 1);
    EXPECT_EQ(received[0]->From(), "ann");
}

// The first round reconnects with a token that still works. In the second, Discord refuses the
// token once, and the client has to recover from that as well.
TEST(DiscordManager, ReconnectsAfterALostConnection) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    const uint64_t annsId = ann.Discord.LocalUserDiscordId();
    for (const bool isTokenOld : {false, true}) {
        if (isTokenOld) {
            // Prepared before the connection is cut, because the request that it is meant for
            // belongs to the reconnection.
            Network::Answer no;
            no.set_error_type(static_cast<int>(DiscordErrorType::AuthorizationFailed));
            test.Users.RefuseNext(Request::kUpdateToken, no);
        }
        test.Users.Cut(annsId);
        while (test.Wait(ann.Discord.Session()->Client->UpdateRichPresence({})).IsSuccessful()) {
        }
        // Blocking and unblocking removes what the previous round left between the two, so that
        // Bob can invite Ann again. All of this happens while she is offline, and her client has
        // to catch up.
        test.Wait(bob.Discord.Block("ann"));
        test.Wait(bob.Discord.Unblock("ann"));
        test.Wait(bob.Discord.Invite("ann"));
        test.Clock.Advance(1s);
        test.RunUntil([&] { return Describe(ann.Discord) == "invites: bob"; });
    }
}

// Two friends exchange their accounts one after the other. In between, both accounts claim to be
// Bob, and cleaning up after an account's former player must not remove the friend who has taken
// over the id.
TEST(DiscordManager, AnAccountThatMovesToAnotherFriendRemovesNobody) {
    TestDiscord test;
    auto& me = test.LogIn("me");
    const uint64_t self = me.Discord.LocalUserDiscordId();
    const uint64_t accounts[] = {test.Users.Add("a", "ann"), test.Users.Add("b", "bob")};
    for (const uint64_t account : accounts) {
        test.Users.Befriend(self, Network::RequestInGame, account);
        test.Users.Befriend(account, Network::AcceptInGame, self);
    }
    test.RunUntil([&] { return Describe(me.Discord) == "friends: ann bob"; });
    const auto give = [&](uint64_t account, const std::string& player) {
        test.Users.Edit(account, [&](Network::Account& edited) {
            edited.set_player_id(player);
            // Replaces the existing entry at index 0, so the account must already have an issued
            // id, as those above do.
            edited.mutable_user()->set_provider_issued_user_ids(0,
                                                                Network::PlayerIdPrefix + player);
        });
    };
    give(accounts[0], "bob");
    give(accounts[1], "ann");
    // The members keep the order of their accounts, so the swap turns "ann bob" into "bob ann".
    test.RunUntil([&] { return Describe(me.Discord) == "friends: bob ann"; });
    for (const char* const player : {"ann", "bob"}) {
        EXPECT_TRUE(me.Discord.GetActions(player).CanRemoveFriend) << player;
    }
}

TEST(DiscordManager, InvitesThroughThePlatformIfDiscordFails) {
    TestDiscord test;
    // Called for its effect on the server; the result isn't needed.
    test.Server.Get<localserver::InvitesService>();
    auto& ann = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    // Arms a refusal before each invite, so Discord turns down every one sent here. That the call
    // still returns an invite shows that it went through the platform.
    const auto send = [&] {
        Network::Answer no;
        no.set_error_type(static_cast<int>(DiscordErrorType::HTTPError));
        no.set_error_code(1);
        test.Users.RefuseNext(Request::kSendInvite, no);
        return test.Wait(ann.Discord.SendInvite("bob", "Up for a duel?"));
    };
    const auto invite = [&] {
        const auto sent = send();
        const auto received = bob.Discord.ReceivedInvitesAsObservable();
        test.RunUntil([&] { return !base::FirstAsync(received).Get().empty(); });
        return std::pair(sent, base::FirstAsync(received).Get().front());
    };
    using modes::InviteState;

    const auto [unwanted, refused] = invite();
    test.Wait(bob.Discord.RejectInvite(refused));
    test.RunUntil([&] { return unwanted->State() == InviteState::Declined; });
    EXPECT_TRUE(base::FirstAsync(ann.Discord.InvitesAsObservable()).Get().empty());

    test.Wait(bob.Discord.LockInvites(true));
    const auto prevented = send();
    test.RunUntil([&] { return prevented->State() == InviteState::Declined; });
    // Unlocked again, because the last part needs an invite that reaches Bob.
    test.Wait(bob.Discord.LockInvites(false));

    // Invites sent through the platform can be answered without Discord.
    DiscordClient::SetFactory({});
    // Bob has to log in again to be without Discord. Ann isn't logged in again and keeps the
    // session that she has.
    test.Wait(bob.Discord.OnLogout());
    test.Wait(bob.Discord.OnLogin());
    const auto [sent, received] = invite();
    test.Wait(bob.Discord.AcceptInvite(received));
    test.RunUntil([&] { return sent->State() == InviteState::Accepted; });
}

// Ann's authorization stays unanswered while friend requests arrive and while she logs out.
// Neither may wait for it.
TEST(DiscordManager, APendingAuthorizationDoesNotBlockOtherCalls) {
    using namespace services::discord::game::v1;
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    auto& bob = test.LogIn("bob");
    // The server asks for a new authorization instead of giving out a token, which leads the
    // client to the request that is held below.
    test.Server.Handle(DiscordServiceMethods::GetToken,
                       [](const GetTokenRequest&, localserver::Player&) {
                           GetTokenResponse response;
                           response.set_reauth_required(true);
                           return response;
                       });
    // Returns a function that releases the held reply. It must be set up before the token expires.
    const auto answer = test.Users.HoldNext(Request::kAuthorize);
    test.Users.ExpireToken(ann.Discord.LocalUserDiscordId());
    // A busy client shows that the renewal has begun; the invite is sent only then.
    test.RunUntil([&] { return !ann.Discord.IsIdle(); });
    test.Wait(bob.Discord.Invite("ann"));
    test.RunUntil([&] { return Describe(ann.Discord) == "invites: bob"; });

    test.Wait(ann.Discord.OnLogout());
    answer();  // nobody is waiting for this any more
    test.RunUntil([&] { return ann.Root->IsIdle(); });
    // The late answer must not bring back a session after the logout.
    EXPECT_EQ(ann.Discord.Session(), nullptr);
}

TEST(DiscordManager, FetchesWhetherInvitesAreLockedIfTheChangeFails) {
    using namespace services::discord::game::v1;
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    // The return type is spelled out because the body only throws, and nothing could be deduced
    // from it.
    test.Server.Handle(DiscordServiceMethods::LockIncomingGameInvites,
                       [](const LockIncomingGameInvitesRequest&, localserver::Player&) -> Empty {
                           throw localserver::BadRequest("closed");
                       });
    test.Server.Handle(DiscordServiceMethods::StoreGameFriends,
                       [](const StoreGameFriendsRequest&, localserver::Player&) {
                           StoreGameFriendsResponse response;
                           response.set_incomming_locked(true);
                           return response;
                       });
    EXPECT_THROW(test.Wait(ann.Discord.LockInvites(true)), platform::GenericErrorException);
    // The change itself has failed, so the locked state can only come from the response to
    // StoreGameFriends, which the client has to request.
    test.RunUntil(
        [&] { return ann.Discord.GetList(assets::lists::common::LIST_TYPE_INVITES)->Locked(); });
}

TEST(DiscordManager, SwitchesToTheOtherAccountEvenIfTheResponseToUnlinkingIsLost) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    test.Wait(ann.Discord.LinkAccount());
    test.RunUntil([&] { return ann.Discord.LocalAccountLinked(); });
    // Throws for the one method whose response is to get lost and leaves other calls alone.
    const auto isLost = [](const std::string& path, const localserver::Call&) -> bool {
        if (path.ends_with("/UnlinkAccount")) throw localserver::BadRequest("lost");
        return false;
    };
    // The first function returns nothing in place of an answer, so requests still reach the
    // server. It does unlink the account, although the caller gets an error.
    const localserver::Interceptor network([](const auto&, auto&) { return std::nullopt; }, isLost);
    EXPECT_THROW(test.Wait(ann.Discord.UnlinkAccount()), platform::GenericErrorException);
    test.RunUntil([&] { return !ann.Discord.LocalAccountLinked(); });
}

TEST(DiscordManager, LinkingAnAccountFailsIfTheConnectionIsLost) {
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    Network::Answer answer;
    answer.set_error_type(static_cast<int>(DiscordErrorType::NetworkError));
    // Makes the authorization fail, so the caller must get an exception instead of waiting for an
    // account that never comes.
    test.Users.RefuseNext(Request::kAuthorize, answer);
    EXPECT_THROW(test.Wait(ann.Discord.LinkAccount()), DiscordOperationFailedException);
}

TEST(DiscordManager, LinkingAnAccountFailsIfTheServerRefusesTheToken) {
    using namespace services::discord::game::v1;
    TestDiscord test;
    auto& ann = test.LogIn("ann");
    test.Server.Handle(DiscordServiceMethods::GetToken,
                       [](const GetTokenRequest&, localserver::Player&) -> GetTokenResponse {
                           throw localserver::BadRequest("closed");
                       });
    // The refusal comes from the game's server and not from Discord, hence a different exception
    // than for a lost connection.
    EXPECT_THROW(test.Wait(ann.Discord.LinkAccount()), platform::GenericErrorException);
}

TEST(DiscordDebugManager, FictionalUsersSendFriendRequests) {
    TestDiscord test;
    auto& me = test.LogIn("me");
    // The requests are awaited in the unified list, so it makes no difference whether they are
    // made in the game or on Discord.
    test.Wait(me.Get<ISocialListsDebugManager>().MakeDebugFriends(2));
    test.RunUntil([&] {
        return me.Discord.GetList(LIST_TYPE_UNIFIED_FRIENDS_INVITES)->Members().size() == 2;
    });
    EXPECT_EQ(me.Get<ISocialListsDebugManager>().DescribeRelationships().size(), 2);
}

// Logs Ann out at three stages of the login while a reply is still on its way. When it arrives, it
// must neither restore her session or lists nor change her friendships.
TEST(DiscordManager, ALogoutDropsLateReplies) {
    const std::string service = "social.services.discord.game.v1.DiscordService";
    // Each entry names the request to hold and a condition that tells when the login has got that
    // far: no session yet, a ready session that is still busy, or complete lists that are about to
    // be stored.
    const std::pair<const char*, std::function<bool(const DiscordManager&)>> calls[] = {
        {"GetToken", [](const auto& discord) { return !discord.Session(); }},
        {"FetchPlayers",
         [](const auto& discord) {
             return discord.Session() && discord.Session()->IsReady && !discord.IsIdle();
         }},
        {"StoreGameFriends",
         [](const auto& discord) { return Describe(discord) == "friends: bob"; }}};
    for (const auto& [method, isHeld] : calls) {
        SCOPED_TRACE(method);
        TestDiscord test;
        auto& bob = test.LogIn("bob");
        auto& ann = test.Add("ann");
        const uint64_t annsId = test.Server.Players.Run(
            "ann", [&](localserver::Player& player) { return test.Service.AccountOf(player); });
        const uint64_t bobsId = bob.Discord.LocalUserDiscordId();
        test.Users.Befriend(annsId, Network::RequestInGame, bobsId);
        test.Users.Befriend(bobsId, Network::AcceptInGame, annsId);
        test.RunUntil(
            [&] { return Describe(bob.Discord) == "friends: ann" && bob.Discord.IsIdle(); });
        // Only the game's server knows who Bob is.
        test.Users.Edit(bobsId, [](Network::Account& account) {
            account.mutable_user()->clear_provider_issued_user_ids();
        });

        // Set up after Bob's client has become idle, so that the next such request is Ann's and
        // not one of his.
        const auto release = test.Server.HoldNext(service, method);
        // Not awaited here, since the login may depend on the held reply.
        const auto login = ann.Discord.OnLogin();
        // A missing session alone would also be true before the login has started. The client must
        // be busy as well.
        test.RunUntil([&] { return isHeld(ann.Discord) && !ann.Root->IsIdle(); });
        test.Wait(ann.Discord.OnLogout());
        release();
        // The interrupted login has to end without an exception once the reply is released.
        test.Wait(login);
        test.RunUntil([&] { return ann.Discord.IsIdle(); });
        EXPECT_EQ(Describe(ann.Discord), "");
        EXPECT_EQ(ann.Discord.Session(), nullptr);
        EXPECT_EQ(ann.Discord.LocalUserDiscordId(), 0);
        // The lists are empty only on the client. On Discord the friendship must still exist, so
        // the logout didn't pass for the removal of a friend.
        EXPECT_TRUE(test.Users.Get(annsId).relationships().contains(bobsId));
    }
}

}  // namespace
}  // namespace social
