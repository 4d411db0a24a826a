/*
 * Runs a client against an in-process server and checks in whose name the alliance's own platform
 * client makes its calls. The server handler in the fixture records the caller's id, which
 * Caller() reads back after a round trip, while AllianceId() shows what the client itself
 * believes. The tests cover login, logout, renewal of the token and shutdown. Where operations
 * overlap, a reply is held back or a task is left unawaited, the competing operation is started,
 * and the state left at the end shows which one prevailed.
 */
#include "social/alliances/AlliancesManager.h"

#include <gtest/gtest.h>

#include <atomic>

#include "base/testing/Waiting.h"
#include "localserver/AlliancesService.h"
#include "platform/core/ClockManager.h"
#include "platform/testing/TestClient.h"
#include "social/services/alliances/game/v1/alliances.methods.h"
#include "social/services/lists/game/v1/lists.client.h"
#include "social/services/lists/game/v1/lists.methods.h"

namespace social {
namespace {

using namespace std::chrono_literals;
using namespace services::lists::game::v1;

struct Alliances : platform::TestClient {
    Alliances() : TestClient({platform::CreateManager<AlliancesManager>}) {
        Server.Get<localserver::AlliancesService>();
        // Any service method will do to find out who the caller is.
        Server.Handle(ListsServiceMethods::LockInvites,
                      [this](const LockRequest&, localserver::Call& call) {
                          const std::lock_guard lock(_lock);
                          _caller = call.PlayerId;
                          return services::lists::game::v1::Empty();
                      });
    }

    template <class T>
    T Wait(base::Task<T> task) {
        // Tasks progress while frames run, so the client is updated until the task is done. Get()
        // then returns the result or rethrows the failure, so an unexpected exception fails the
        // test.
        base::RunFramesUntil([&] {
            Root->Update();
            return task.IsDone();
        });
        return task.Get();
    }
    /// Returns the id in whose name the alliance's client makes its calls.
    std::string Caller() {
        Wait(Call());
        const std::lock_guard lock(_lock);
        return _caller;
    }
    std::string AllianceId() {
        return Manager.AlliancesRoot()
            .MustGetManagerOfType<platform::ILocalEntityProvider>()
            .LocalEntityID();
    }

    // The coroutine owns the client, which therefore lives until the reply arrives even if the
    // caller doesn't wait for it.
    base::Task<> Call() {
        const ListsServiceClient client{Manager.AlliancesRoot().CallInvoker()};
        co_await client.LockInvites({});
    }

    AlliancesManager& Manager = Get<AlliancesManager>();

private:
    std::mutex _lock;
    std::string _caller;
};

// An empty id is expected both before the player has an alliance and after a logout. The second
// login must bring the id back without another CreateAlliance(), so the membership has to outlast
// the logout.
TEST(AlliancesManager, CallsAreAuthorizedByThePlayersAlliance) {
    Alliances test;
    test.Wait(test.Manager.OnLogin());
    EXPECT_EQ(test.AllianceId(), "");
    EXPECT_EQ(test.Caller(), "");

    test.Wait(test.Manager.CreateAlliance("The Harbour Club", "HRB", "Duels on Sundays"));
    const std::string alliance = test.AllianceId();
    EXPECT_NE(alliance, "");
    EXPECT_EQ(test.Caller(), alliance);

    test.Wait(test.Manager.OnLogout());
    EXPECT_EQ(test.AllianceId(), "");
    EXPECT_EQ(test.Caller(), "");
    test.Wait(test.Manager.OnLogin());
    EXPECT_EQ(test.AllianceId(), alliance);
    EXPECT_EQ(test.Caller(), alliance);
}

TEST(AlliancesManager, RenewsTheTokenOnceBeforeItExpires) {
    using namespace services::alliances::game::v1;
    Alliances test;
    test.Wait(test.Manager.CreateAlliance("The Harbour Club", "HRB", ""));
    std::atomic<int> renewals = 0;
    // Installed after CreateAlliance(), so that the counter starts at the first renewal.
    test.Server.Handle(
        AlliancesServiceMethods::GetAllianceToken,
        [&](const GetAllianceTokenRequest&, localserver::Player&) {
            GetAllianceTokenResponse token;
            token.set_token(test.Server.Players.Admit("renewed " + std::to_string(++renewals)));
            *token.mutable_expires_at() = base::ToTimestamp(test.Server.Now() + 1h);
            return token;
        });
    // With 30 seconds of the hour left, the first token is still in use. One second later the next
    // call must fetch a new one, and the call after that reuses it.
    test.Clock.Advance(1h - 30s);
    test.Caller();
    EXPECT_EQ(renewals, 0);
    test.Clock.Advance(1s);
    EXPECT_EQ(test.Caller(), "renewed 1");
    EXPECT_EQ(test.Caller(), "renewed 1");
    // The handler fills in just the token and its expiry, so this checks that a renewal doesn't
    // clear the alliance's id.
    EXPECT_NE(test.AllianceId(), "");
}

TEST(AlliancesManager, ALogoutDropsLateReplies) {
    Alliances test;
    test.Wait(test.Manager.CreateAlliance("The Harbour Club", "HRB", ""));
    test.Wait(test.Manager.OnLogout());
    // The hold must be in place before OnLogin() sends its request. The reply that comes after the
    // logout must neither restore the alliance nor make the login task fail.
    const auto release =
        test.Server.HoldNext(social::services::alliances::game::v1::AlliancesServiceMethods::Login);
    const auto login = test.Manager.OnLogin();
    test.Wait(test.Manager.OnLogout());
    release();
    test.Wait(login);
    EXPECT_EQ(test.AllianceId(), "");
}

TEST(AlliancesManager, UsesTheAllianceOfTheLastLogin) {
    Alliances test;
    auto& login = test.Manager.AlliancesRoot().MustGetManagerOfType<AllianceLoginManager>();
    const auto enter = [&](const std::string& alliance) {
        AllianceLoginManager::Token token;
        token.set_alliance_id(alliance);
        *token.mutable_expires_at() = base::ToTimestamp(test.Server.Now() + 1h);
        return login.Login("me", token);
    };
    test.Wait(enter("a"));
    // Not awaited, so that the logout can overtake the login. The operation started last decides:
    // here the id ends up empty, in the reverse case below it is "a".
    const auto second = enter("b");
    test.Wait(login.Logout());
    test.Wait(second);
    EXPECT_EQ(login.LocalEntityID(), "");

    test.Wait(enter("a"));
    const auto logout = login.Logout();
    test.Wait(enter("a"));
    test.Wait(logout);
    EXPECT_EQ(login.LocalEntityID(), "a");
}

TEST(AlliancesManager, ShutsDownWhileCallsAndALoginWaitForANewToken) {
    using namespace services::alliances::game::v1;
    Alliances test;
    test.Wait(test.Manager.CreateAlliance("The Harbour Club", "HRB", ""));
    // The token has expired by now, so the next call needs a new one first. The handler holds its
    // reply and the test doesn't invoke answer, so the shutdown has to end the waiting.
    test.Clock.Advance(1h);
    std::atomic<bool> isAsked = false;
    std::function<void()> answer;
    test.Server.Handle(AlliancesServiceMethods::GetAllianceToken,
                       [&](const GetAllianceTokenRequest&, localserver::Call& call) {
                           answer = call.Hold();
                           isAsked = true;
                           return GetAllianceTokenResponse();
                       });
    const auto call = test.Call();
    // Without this wait, the shutdown might begin before the renewal does.
    base::RunFramesUntil([&] { return isAsked.load(); });
    auto& login = test.Manager.AlliancesRoot().MustGetManagerOfType<AllianceLoginManager>();
    const auto late = login.Login("another player", {});
    test.Wait(test.Root->Shutdown());
    EXPECT_THROW(test.Wait(call), std::exception);
    test.Wait(late);
    EXPECT_EQ(login.LocalParentID(), "me");
}

}  // namespace
}  // namespace social
