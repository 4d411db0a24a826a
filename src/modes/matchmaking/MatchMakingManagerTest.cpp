/*
 * Tests the order in which searches, cancellations, logouts and pushed matches can overlap. The
 * fixture runs the real managers against a local server whose handlers each test can replace, and
 * HoldNext keeps back a reply until the test releases it. Tickets are predictable, so a test can
 * push a match for a ticket before the client has received it. Results are checked through the
 * published ticket, the match observable, the lobbies that get destroyed and the errors of the
 * returned tasks.
 */
#include "modes/matchmaking/MatchMakingManager.h"

#include <gtest/gtest.h>

#include <future>

#include "base/MainThread.h"
#include "base/Operators.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "multiplayer/services/duo_lobbies/game/v2/services.methods.h"
#include "multiplayer/services/matchmaking/game/matchmaking.methods.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "platform/testing/TestClient.h"

namespace modes {
namespace {

using namespace std::chrono_literals;
using namespace multiplayer::services::matchmaking::game;
using platform::CreateManager;

class MatchMakingManagerTest : public testing::Test {
protected:
    MatchMakingManagerTest() {
        // The ticket is the mode followed by the version. FerroxManager isn't among the managers,
        // so the version falls back to "1.0" and mode "a" gets ticket "a1.0".
        client.Server.Handle(
            MatchMakingServiceMethods::Start, [](const auto& request, localserver::Call&) {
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
    // Makes each later cancel call fail with this error. The code matters: UNAVAILABLE counts as a
    // lost connection, which CancelTicket throws on, while a refusal would only be logged there.
    void RefuseCancel(const localserver::Error& error) {
        client.Server.Handle(
            MatchMakingServiceMethods::Cancel,
            [error](const auto&, localserver::Call&) -> CancelMatchMakingResponse { throw error; });
    }

    // Declared before matches, which is initialized from it. DuoLobbyManager2 is needed because
    // Decline does nothing without it.
    platform::TestClient client{{CreateManager<platform::NotificationsManager>,
                                 CreateManager<DuoLobbyManager2>,
                                 CreateManager<MatchMakingManager>}};
    MatchMakingManager& matches = client.Get<MatchMakingManager>();
    const base::Subject<std::string> declinedLobbies;
};

TEST_F(MatchMakingManagerTest, CancellingIsImmediateAndDeclinesALateMatch) {
    using namespace multiplayer::services::duo_lobbies::game::v2;
    platform::AsyncItemBuffer declined(declinedLobbies);
    client.Server.Handle(DuoLobbyServiceMethods::DestroyLobby,
                         [this](const DestroyLobbyRequest& request, localserver::Call&) {
                             declinedLobbies.OnNext(request.lobby_i_d());
                             return DestroyLobbyResponse();
                         });
    std::string found;
    const auto sub = matches.OnJoinLobbyNotification().Subscribe(
        [&](const auto& match) { found += match.lobby_id() + ";"; });
    const auto meet = [this](const std::string& ticket, const std::string& lobby) {
        MatchMakingManager::JoinLobbyNotification push;
        push.set_ticket_id(ticket);
        push.set_lobby_id(lobby);
        client.Pushes.Push(push);
    };
    RefuseCancel(localserver::Error(grpc::UNAVAILABLE, "busy"));
    Start("a").Get();
    const auto cancel = matches.Cancel();
    // Checked before the cancel task is done: the ticket disappears at once, whatever the server
    // answers.
    EXPECT_EQ(Ticket(), "");
    while (!cancel.IsDone()) client.Clock.Advance(1s);
    // The failed call is logged and not thrown to the player.
    EXPECT_NO_THROW(cancel.Get());
    meet("a1.0", "late");
    EXPECT_EQ(declined.PullNextAsync().Get(), "late");

    Start("b").Get();
    // A match for the old ticket during search "b" must be declined by its ticket, since
    // _hasGivenUp is false again. The current ticket stays as it was.
    meet("a1.0", "later");
    EXPECT_EQ(declined.PullNextAsync().Get(), "later");
    EXPECT_EQ(Ticket(), "b1.0");
    meet("b1.0", "wanted");
    base::MainThread::PumpUntil([&] { return !found.empty(); });
    EXPECT_EQ(found, "wanted;");
    EXPECT_EQ(Ticket(), "");

    // The next player hasn't started a search.
    Start("c").Get();
    // The logout clears _endedTickets, so here it is _hasGivenUp that makes the manager decline
    // the match.
    matches.OnLogout().Get();
    matches.OnLogin().Get();
    meet("c1.0", "another's");
    EXPECT_EQ(declined.PullNextAsync().Get(), "another's");
}

TEST_F(MatchMakingManagerTest, ALogoutEndsTheSearch) {
    Start("a").Get();
    // The held cancel call keeps the semaphore, so search "b" is still waiting for its permit when
    // the logout changes _search. Once released, it finds that its number is out of date and
    // throws before it sends a start request.
    const auto release = client.Server.HoldNext(MatchMakingServiceMethods::Cancel);
    const auto cancel = matches.Cancel();
    const auto next = Start("b");
    matches.OnLogout().Get();
    matches.OnLogin().Get();
    release();
    EXPECT_THROW(next.Get(), base::CancelledError)
        << "the search must not continue for the next player";
}

TEST_F(MatchMakingManagerTest, ATicketThatEndsBeforeItsReplyIsNeverPublished) {
    std::string seen;
    const auto sub = matches.CurrentTicketId().Subscribe([&](const auto& id) { seen += id + ";"; });
    const auto found = base::FirstAsync(matches.OnJoinLobbyNotification());
    const auto release = client.Server.HoldNext(MatchMakingServiceMethods::Start);
    const auto start = Start("a");
    MatchMakingManager::JoinLobbyNotification push;
    push.set_ticket_id("a1.0");
    push.set_lobby_id("lobby");
    // The match overtakes the held reply, so TakeMatch records "a1.0" as ended before Search
    // learns of it.
    client.Pushes.Push(push);
    EXPECT_EQ(found.Get().lobby_id(), "lobby");
    release();
    EXPECT_EQ(start.Get(), "a1.0");
    // The single ";" is the empty value received on subscribing. The ticket never shows up,
    // although Start still returns it.
    EXPECT_EQ(seen, ";");

    // The ticket of a search that the player cancels at once isn't published either, and the server
    // is told to cancel it.
    std::promise<std::string> cancelled;
    // A promise can be set only once, so a second cancel call would make this handler throw.
    client.Server.Handle(MatchMakingServiceMethods::Cancel,
                         [&](const CancelMatchMakingRequest& request, localserver::Call&) {
                             cancelled.set_value(request.ticket_id());
                             return CancelMatchMakingResponse();
                         });
    const auto later = client.Server.HoldNext(MatchMakingServiceMethods::Start);
    const auto second = Start("b");
    // GiveUp has no ticket to return yet. The cancel call for "b1.0" comes from Search, after the
    // held reply has arrived.
    const auto cancel = matches.Cancel();
    later();
    cancel.Get();
    EXPECT_THROW(second.Get(), base::CancelledError);
    EXPECT_EQ(cancelled.get_future().get(), "b1.0");
    EXPECT_EQ(seen, ";");
}

TEST_F(MatchMakingManagerTest, ALogoutDropsTheTicketAndLateReplies) {
    Start("a").Get();
    // A repeated login without a logout must not end the search.
    matches.OnLogin().Get();  // the same player logs in again
    EXPECT_EQ(Ticket(), "a1.0");
    const auto release = client.Server.HoldNext(MatchMakingServiceMethods::Start);
    const auto late = Start("b");
    matches.OnLogout().Get();
    EXPECT_EQ(Ticket(), "");
    release();
    // The logout has changed _search, so the late reply neither publishes "b1.0" nor completes the
    // start.
    EXPECT_THROW(late.Get(), base::CancelledError);
    EXPECT_EQ(Ticket(), "");
}

}  // namespace
}  // namespace modes
