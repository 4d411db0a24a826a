/*
 * Runs real login managers against a local server and checks what a guest's session survives and
 * what ends it: restarts, account deletion, growing older, lost connections and logins from
 * elsewhere. A test adds the login service to a server, creates a root from a configuration that
 * points at it, and shuts the root down at the end. Tasks are awaited by blocking on Get, while
 * effects that travel over the notification connection are awaited by running frames. Tests that
 * depend on elapsed time declare a test clock first and move it by hand.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Operators.h"
#include "base/TestFolder.h"
#include "base/testing/Waiting.h"
#include "localserver/AccountService.h"
#include "localserver/DiscordNetwork.h"
#include "localserver/DiscordService.h"
#include "localserver/ListsService.h"
#include "localserver/LoginService.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "platform/login/DefaultLoginListener.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "social/assets/lists/common/lists.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/data/game/v1/assets.pb.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

/// Returns a configuration with notifications.
Config ConfigOf(const localserver::Server& server) {
    Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    // LoginManager subscribes to logged-out pushes only if it finds a NotificationsManager, so a
    // root with this configuration can learn from the server that its session has ended.
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<NotificationsManager>,
                           CreateManager<LoginManager>};
    return config;
}

// Plays twice with the same keychain and players' folder, then once more with another keychain.
TEST(GuestLogin, RecognizesTheDeviceAfterARestart) {
    base::TestClock clock;
    const base::TestFolder folder;
    Config config;
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<LoginManager>};
    // One run of the game. The clock, the folder and the config outlive a call; the server and the
    // root don't, so whatever the second run recognizes must come from those three.
    const auto play = [&] {
        localserver::Server server;  // a different server each time
        server.Players.Open(folder.Path());
        server.Add<localserver::LoginService>();
        config.URL = server.Url();
        config.Cert = server.Authority();
        const auto root = Root::Create(config);
        auto& login = root->MustGetManagerOfType<LoginManager>();
        std::string player = login.Login().Get();
        EXPECT_EQ(login.LocalPlayerID(), player);
        EXPECT_FALSE(login.IsAgeRestricted());
        // Both calls come ten minutes after the previous activity and must succeed without a new
        // login in between.
        for (int i = 0; i < 2; ++i) {
            clock.Advance(10min);
            EXPECT_TRUE(login.GetLinkedAccounts().Get().empty());
        }
        login.Relogin().Get();
        const base::UtcTime installedAt = login.InstalledAt();
        root->Shutdown().Get();
        return std::pair(player, installedAt);
    };
    const auto player = play();
    EXPECT_FALSE(player.first.empty());
    // Compares the player and the install time. The clock has moved on by 20 minutes since the
    // first run, so a newly created account would give itself away by its time too.
    EXPECT_EQ(play(), player);
    // A fresh keychain takes away what identifies the device. The server then makes another
    // player, although the folder still holds the first one.
    config.Keychain = std::make_shared<MemoryKeychain>();
    EXPECT_NE(play().first, player.first);
}

// Follows a deletion through its grace period of 14 days: a login on day 13 changes nothing, on
// day 14 the account goes, and the next login starts a new one.
TEST(GuestLogin, BeginsAnewAfterTheAccountWasDeleted) {
    using namespace social::assets::lists::common;
    using Network = localserver::DiscordNetwork;
    base::TestClock clock;
    localserver::Server server;
    server.Add<localserver::LoginService>();
    server.Get<localserver::AccountService>();
    auto& lists = server.Get<localserver::ListsService>();
    const auto root = Root::Create(ConfigOf(server));
    auto& login = root->MustGetManagerOfType<LoginManager>();
    const std::string id = login.Login().Get();
    auto& users = server.Get<Network>();
    // Adds other to the lists of player in one direction only, so it is called once for each side.
    // Returns the player's Discord account, which the relationship calls below need.
    const auto befriend = [&](const std::string& player, const std::string& other) {
        return server.Players.Run(player, [&](localserver::Player& each) {
            lists.Add(each, LIST_TYPE_FRIENDS, other);
            lists.Add(each, LIST_TYPE_RECENT_PLAYERS, other);
            return server.Get<localserver::DiscordService>().AccountOf(each);
        });
    };
    const uint64_t own = befriend(id, "friend"), others = befriend("friend", id);
    // The request has to come first, because the other side can only accept a request that exists.
    users.Befriend(own, Network::RequestInGame, others);
    users.Befriend(others, Network::AcceptInGame, own);
    // Both on the platform, as friends and recent players, and on Discord.
    const auto knownTo = [&](const std::string& player, uint64_t account) {
        // One relationship, one friend and one recent player add up to 3 while the friendship
        // stands, and to 0 when all traces are gone.
        return users.Get(account).relationships().size() +
               server.Players.Run(player, [&](localserver::Player& each) {
                   return lists.Members(each, LIST_TYPE_FRIENDS).size() +
                          lists.Members(each, LIST_TYPE_RECENT_PLAYERS).size();
               });
    };
    const base::UtcTime installedAt = login.InstalledAt();
    login.RequestAccountDeletion().Get();

    clock.Advance(13 * 24h);
    login.Login().Get();
    // An unchanged install time shows that this is still the old account and not a new one.
    EXPECT_EQ(login.InstalledAt(), installedAt);
    EXPECT_EQ(knownTo("friend", others), 3);

    login.Logout().Get();
    // The server may notice the closed connection later than Logout completes, so wait for it
    // before the clock reaches the end of the grace period.
    base::RunFramesUntil(
        [&] { return !server.Get<localserver::NotificationsService>().IsConnected(id); });
    clock.Advance(24h);
    // Now 13 + 1 = 14 days have passed. The login step of the other player alone must carry out
    // the deletion that is due, while the deleted player stays away.
    server.Players.Run("friend", [&](localserver::Player& friendOfMine) {
        server.Get<localserver::LoginService>().BeforeLogin(friendOfMine);
    });
    EXPECT_EQ(knownTo("friend", others), 0) << "the player need not come back for that";

    login.Login().Get();
    // The new account dates from this login, 14 days after the first, and has no deletion pending.
    EXPECT_EQ(login.InstalledAt(), installedAt + 14 * 24h);
    EXPECT_FALSE(login.GetAccountDeletionStatus().Get().IsPending);
    EXPECT_EQ(knownTo(id, own) + knownTo("friend", others), 0);
    // The Discord account outlives the player, but must no longer refer to one.
    EXPECT_EQ(users.Get(own).player_id(), "");
    root->Shutdown().Get();
}

TEST(GuestLogin, EndsTheSessionElsewhereWhenTheAccountIsDeleted) {
    base::TestClock clock;
    localserver::Server server;
    server.Add<localserver::LoginService>();
    server.Get<localserver::AccountService>();
    const auto root = Root::Create(ConfigOf(server));
    auto& login = root->MustGetManagerOfType<LoginManager>();
    const std::string player = login.Login().Get();
    // The client learns of the deletion through its notification connection, so this must stand
    // before the deletion is triggered.
    base::RunFramesUntil(
        [&] { return server.Get<localserver::NotificationsService>().IsConnected(player); });
    login.RequestAccountDeletion().Get();

    // Taken before the deletion is triggered, so that the logout can't pass unobserved.
    const auto ended = base::FirstAsync(login.OnLogout());
    // Another device starts to log in once the grace period has ended, but doesn't complete it.
    server.Players.Run(player, [&](localserver::Player& each) {
        using zek::services::login::game::v1::GetAccountDeletionStatusResponse;
        // The field stays present but its time becomes zero, which makes the deletion due at once
        // without moving the clock.
        each.State<GetAccountDeletionStatusResponse>().mutable_delete_after()->Clear();
        server.Get<localserver::LoginService>().BeforeLogin(each);
    });
    EXPECT_THROW(std::rethrow_exception(ended.Get()), LoginException_LoggedOut);
    root->Shutdown().Get();
}

TEST(GuestLogin, EndsTheAgeRestrictionOnceThePlayerIsOldEnough) {
    base::TestClock clock;
    localserver::Server server;
    server.Add<localserver::LoginService>();
    const auto root = Root::Create(ConfigOf(server));
    auto& login = root->MustGetManagerOfType<LoginManager>();
    server.Players.Run(login.Login().Get(), [](localserver::Player& player) {
        // Two years short of grown up. The age is changed after the first login, so it takes
        // effect with the next one.
        player.State<localserver::Account>().set_age(localserver::LoginService::GrownUp - 2);
    });
    // A chrono year is the average Gregorian year of 31,556,952 seconds (365.2425 days), not 365
    // days.
    constexpr base::Ticks year = std::chrono::years(1);
    // The steps add up: 0 seconds, then 63,113,903, one second short of two years, then exactly
    // two years, when the restriction must end.
    const std::pair<base::Ticks, bool> cases[] = {{0s, true}, {2 * year - 1s, true}, {1s, false}};
    for (const auto& [passed, isRestricted] : cases) {
        clock.Advance(passed);
        // The restriction is taken from the login token, so it takes another login to update it.
        login.Login().Get();
        EXPECT_EQ(login.IsAgeRestricted(), isRestricted);
    }
    root->Shutdown().Get();
}

TEST(GuestLogin, DropsNotificationsFromBeforeTheLogin) {
    using zek::assets::profile::common::PlayerProfile;
    base::TestClock clock;
    localserver::Server server;
    server.Add<localserver::LoginService>();
    Config config = ConfigOf(server);
    const auto root = Root::Create(config);
    auto& login = root->MustGetManagerOfType<LoginManager>();
    // Buffers from before the first login. An old notification that slipped through would be
    // queued ahead of the new one and be pulled first.
    AsyncItemBuffer profiles(
        root->MustGetManagerOfType<NotificationsManager>().ObserveNotification<PlayerProfile>());
    auto& notifications = server.Get<localserver::NotificationsService>();
    const std::string player = login.Login().Get();
    // The name becomes the entity ID, by which the checks below tell old from new.
    const auto push = [&](const char* name) {
        PlayerProfile profile;
        profile.set_entity_i_d(name);
        notifications.Push(player, profile);
    };
    login.Logout().Get();
    push("old");
    login.Login().Get();
    push("new");
    EXPECT_EQ(profiles.PullNextAsync().Get().entity_i_d(), "new");

    // The second round loses the connection instead of logging out, and pushes while the player
    // can't be reached. Relogin must not deliver that push afterwards either.
    notifications.Close(grpc::UNAVAILABLE);
    base::RunFramesUntil([&] { return !notifications.IsConnected(player); });
    push("old");
    login.Relogin().Get();
    push("new");
    EXPECT_EQ(profiles.PullNextAsync().Get().entity_i_d(), "new");
    root->Shutdown().Get();
}

TEST(GuestLogin, KeepsItsLanguageIfTheServerChangesMeanwhile) {
    struct Listener : DefaultLoginListener {
        using DefaultLoginListener::DefaultLoginListener;
        base::Task<std::optional<AgeGateOption>> OnNewDevice(
            std::vector<AgeGateOption> ages, std::vector<LegalDocument> documents) override {
            // The old service has already answered LoginInit and the first token request. The rest
            // of the login meets the new service.
            ChangeServer();
            return DefaultLoginListener::OnNewDevice(std::move(ages), std::move(documents));
        }
        std::function<void()> ChangeServer;
    };
    localserver::Server server;
    server.Add<localserver::LoginService>();
    Config config = ConfigOf(server);
    config.Language = "de-DE";
    const auto root = Root::Create(config);
    const auto listener = std::make_shared<Listener>(*root, LoginManager::GuestAuthenticatorName);
    std::string language;
    listener->ChangeServer = [&] {
        // LoginInit is where the login manager sends the configured language, and the new service
        // never received that call. It must come by the language in another way, which the
        // callback records.
        server.Add<localserver::LoginService>([&](const std::string& wanted) {
            language = wanted;
            return localserver::LoginService::GetAssetsResponse();
        });
    };
    root->MustGetManagerOfType<LoginManager>().Login(listener).Get();
    EXPECT_EQ(language, "de-DE");
    root->Shutdown().Get();
}

TEST(GuestLogin, EndsTheSamePlayersSessionElsewhere) {
    base::TestClock clock;
    localserver::Server server;
    server.Add<localserver::LoginService>();
    Config config = ConfigOf(server);
    // All the roots come from the same configuration apart from their managers, and so log in as
    // the same guest. Each login replaces the session before it.
    const auto reached = Root::Create(config), next = Root::Create(config);
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<LoginManager>};
    const auto unreached = Root::Create(config);  // gets no notifications, as if it had no network
    const auto loginOf = [](const std::shared_ptr<Root>& root) -> LoginManager& {
        return root->MustGetManagerOfType<LoginManager>();
    };
    const std::string player = loginOf(unreached).Login().Get();
    EXPECT_EQ(loginOf(reached).Login().Get(), player);
    base::RunFramesUntil(
        [&] { return server.Get<localserver::NotificationsService>().IsConnected(player); });
    // Observed before the next login, which is what ends this session.
    const auto ended = base::FirstAsync(loginOf(reached).OnLogout());
    EXPECT_EQ(loginOf(next).Login().Get(), player);
    EXPECT_THROW(std::rethrow_exception(ended.Get()), LoginException_LoggedOut);

    clock.Advance(10min);
    // Since no push reaches this root, it believes in its session until a call fails. That call
    // must also leave it logged out.
    EXPECT_THROW(loginOf(unreached).GetLinkedAccounts().Get(), LoginException_LoggedOut);
    EXPECT_FALSE(loginOf(unreached).IsLoggedIn());
    // The newest session must outlast the same ten minutes.
    EXPECT_TRUE(loginOf(next).GetLinkedAccounts().Get().empty());
    for (const auto& root : {reached, next, unreached}) root->Shutdown().Get();
}

TEST(GuestLogin, EndsAReplacedSessionWhenItsDeviceReconnects) {
    base::TestClock clock;
    localserver::Server server;
    server.Add<localserver::LoginService>();
    auto& notifications = server.Get<localserver::NotificationsService>();
    const Config config = ConfigOf(server);
    const auto away = Root::Create(config), next = Root::Create(config);
    auto& login = away->MustGetManagerOfType<LoginManager>();
    const std::string player = login.Login().Get();
    base::RunFramesUntil([&] { return notifications.IsConnected(player); });
    notifications.Close(grpc::UNAVAILABLE);
    // The second login must not happen before the server has dropped the connection, or its push
    // would still reach the first device.
    base::RunFramesUntil([&] { return !notifications.IsConnected(player); });
    auto& nextLogin = next->MustGetManagerOfType<LoginManager>();
    EXPECT_EQ(nextLogin.Login().Get(), player);
    // The push found no connection, so the first device doesn't know yet that it was replaced.
    EXPECT_TRUE(login.IsLoggedIn());

    const auto ended = base::FirstAsync(login.OnLogout());
    base::RunFramesUntil([&] {
        // The test clock stands still by itself, so each check moves it on by a second until the
        // client's pause before reconnecting is over.
        clock.Advance(1s);  // until the next attempt to connect
        return ended.IsDone();
    });
    EXPECT_THROW(std::rethrow_exception(ended.Get()), LoginException_LoggedOut);
    // The reconnecting device must lose its own session without ending the newer one.
    EXPECT_TRUE(nextLogin.IsLoggedIn());
    for (const auto& root : {away, next}) root->Shutdown().Get();
}

}  // namespace
}  // namespace platform
