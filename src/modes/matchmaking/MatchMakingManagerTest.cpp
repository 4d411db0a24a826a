#include "modes/matchmaking/MatchMakingManager.h"

#include <gtest/gtest.h>

#include "base/Operators.h"
#include "multiplayer/services/matchmaking/game/matchmaking.pb.h"
#include "platform/core/Errors.h"
#include "platform/testing/TestClient.h"

namespace modes {
namespace {

using namespace std::chrono_literals;
using namespace multiplayer::services::matchmaking::game;
using platform::CreateManager;

const std::string service = "multiplayer.services.matchmaking.game.MatchMakingService";

class MatchMakingManagerTest : public testing::Test {
protected:
    MatchMakingManagerTest() {
        client.Server.Handle<StartMatchMakingRequest, StartMatchMakingResponse>(
            service, "Start", [](const auto& request, localserver::Call&) {
                StartMatchMakingResponse response;
                response.set_ticket_id(request.game_mode() + request.app_version());
                return response;
            });
        Login();
    }
    void Login() {
        client.Get<platform::NotificationsManager>().OnLogin().Get();
        matches.OnLogin().Get();
    }
    base::Task<std::string> Start(const char* mode) {
        return matches.Start(mode, nullptr, nullptr, nullptr);
    }
    std::string Ticket() const { return base::FirstAsync(matches.CurrentTicketId()).Get(); }
    void RefuseCancel(const localserver::Error& error) {
        client.Server.Handle<CancelMatchMakingRequest, CancelMatchMakingResponse>(
            service, "Cancel",
            [error](const auto&, localserver::Call&) -> CancelMatchMakingResponse { throw error; });
    }

    platform::TestClient client{
        {CreateManager<platform::NotificationsManager>, CreateManager<MatchMakingManager>}};
    MatchMakingManager& matches = client.Get<MatchMakingManager>();
};

TEST_F(MatchMakingManagerTest, OnlyALostConnectionKeepsATicketThatIsCancelled) {
    Start("a").Get();
    EXPECT_EQ(Ticket(), "a1.0");
    RefuseCancel(localserver::BadRequest("there is no such ticket"));
    matches.Cancel().Get();
    EXPECT_EQ(Ticket(), "");
    Start("b").Get();
    Start("c").Get();
    EXPECT_EQ(Ticket(), "c1.0");

    RefuseCancel(localserver::Error(grpc::UNAVAILABLE, "busy"));
    const auto next = Start("d");
    while (!next.IsDone()) client.Clock.Advance(1s);
    EXPECT_THROW(next.Get(), platform::RpcException);
    EXPECT_EQ(Ticket(), "c1.0");
    RefuseCancel(localserver::BadRequest("there is no such ticket"));
}

TEST_F(MatchMakingManagerTest, ATicketThatEndsBeforeItsReplyIsNeverPublished) {
    std::string seen;
    const auto sub = matches.CurrentTicketId().Subscribe([&](const auto& id) { seen += id + ";"; });
    const auto found = base::FirstAsync(matches.OnJoinLobbyNotification());
    const auto release = client.Server.HoldNext(service, "Start");
    const auto start = Start("a");
    MatchMakingManager::JoinLobbyNotification push;
    push.set_ticket_id("a1.0");
    push.set_lobby_id("lobby");
    client.Pushes.Push(push);
    EXPECT_EQ(found.Get().lobby_id(), "lobby");
    release();
    EXPECT_EQ(start.Get(), "a1.0");
    EXPECT_EQ(seen, ";");

    // Whoever gives up at once is no longer looked for either.
    const auto later = client.Server.HoldNext(service, "Start");
    const auto second = Start("b");
    const auto cancel = matches.Cancel();
    later();
    cancel.Get();
    EXPECT_EQ(seen, ";b1.0;;");
}

TEST_F(MatchMakingManagerTest, ALogoutForgetsTheTicketAndLateReplies) {
    Start("a").Get();
    matches.OnLogin().Get();  // again, as the same player
    EXPECT_EQ(Ticket(), "a1.0");
    const auto release = client.Server.HoldNext(service, "Start");
    const auto late = Start("b");
    matches.OnLogout().Get();
    EXPECT_EQ(Ticket(), "");
    release();
    late.Get();
    EXPECT_EQ(Ticket(), "");
}

}  // namespace
}  // namespace modes
