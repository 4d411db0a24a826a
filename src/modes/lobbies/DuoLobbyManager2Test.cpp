/*
 * Runs the lobby manager against a simulated server and checks which lobby it presents, which
 * requests it sends and why a lobby ends. The fixture keeps the newest stream in `session` and the
 * text of the requests from all streams in `said`. Both are filled by tasks posted to the main
 * thread, so a test has to pump that thread before it relies on them. Events reach the manager on
 * the lobby's stream or, through `Tell`, as ordinary push notifications. Timeouts, pings and
 * expiry are reached by advancing the client's clock.
 */
#include "modes/lobbies/DuoLobbyManager2.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "base/testing/Waiting.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "multiplayer/services/duo_lobbies/game/v2/services.methods.h"
#include "platform/core/ClockManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace modes {
namespace {

using namespace std::chrono_literals;
using namespace multiplayer::assets::duo_lobbies::common;
using namespace multiplayer::services::duo_lobbies::game::v2;
using multiplayer::assets::matchmaking::common::GameMode;
using platform::CreateManager;
using platform::NotificationsManager;
using platform::Parse;
using trov::services::duels::game::v1::DuelSetup;
using trov::services::duels::game::v1::PlayerData;
using zek::assets::proto2any::common::Pack;
using zek::services::notifications::common::v1::Notification;

// Seats in protobuf text format, ready to be joined into a lobby's description. The trailing space
// separates them from the next field. The tests expect the client to recognise 'me' as its own
// player.
const std::string meThere = "host {player_i_d: 'me' state: PLAYER_STATE_CONNECTED} ";
const std::string youExpected = "guest {player_i_d: 'you' state: PLAYER_STATE_RESERVED} ";

/// A client whose lobby server is simulated by the test.
class DuoLobbyManager2Test : public testing::Test {
protected:
    using Session = localserver::Stream<SessionRequest, Notification>;

    DuoLobbyManager2Test() {
        client.Server.HandleDuplex(
            DuoLobbyServiceMethods::Session, [this](const std::shared_ptr<Session>& stream) {
                stream->OnMessage([this, stream](const SessionRequest& request) {
                    // The request is copied as text before posting, so the task doesn't depend on
                    // the reference. `session` changes when a request of the new stream is
                    // handled, not when the stream opens.
                    base::MainThread::Post([this, stream, text = request.ShortDebugString()] {
                        session = stream;
                        said.push_back(text);
                    });
                });
            });
        client.Get<FerroxManager>().SetAppVersion("1");
        lobbies.OnLogin().Get();
    }

    static LobbyEvent Event(const std::string& lobby,
                            LobbyEventType type = LOBBY_EVENT_TYPE_UPDATED) {
        LobbyEvent event;
        event.set_type(type);
        *event.mutable_lobby() = Parse<Lobby>(lobby);
        return event;
    }
    static Notification InNotification(const google::protobuf::Message& event) {
        Notification notification;
        localserver::Pack(event, notification);
        return notification;
    }
    /// Delivers the event like any other push notification.
    void Tell(const google::protobuf::Message& event) {
        client.Get<NotificationsManager>().InternalNotify(InNotification(event));
    }
    /// Joins the lobby "A". Its stream is then `session`.
    DuoLobbyPtr Join(const std::string& info = "") {
        // The player must not be in "A" already: `Connect` would then return that lobby without a
        // new join request, and the wait below would not be satisfied.
        const auto joining = lobbies.Connect("A");
        const size_t before = said.size();
        // The size check keeps an older join request from ending the wait. The check of the last
        // request skips a leave request that may precede the join, so `session` is the new stream
        // afterwards.
        base::MainThread::PumpUntil(
            [&] { return said.size() > before && said.back().starts_with("join_request"); });
        session->Send(
            InNotification(Event("lobby_i_d: 'A' info {" + info + "} " + meThere + youExpected)));
        return joining.Get();
    }
    std::string Reason(const DuoLobbyPtr& lobby) {
        const auto reason = base::FirstAsync(lobby->DestroyReasonAsObservable()).Get();
        if (!reason) return "";
        // Cuts off "LOBBY_DESTROY_REASON_", which has 21 characters. If "me" left by request, the
        // result is "PLAYER_LEFT me asked"; without a player ID, the space after the reason
        // remains.
        return LobbyDestroyReason_Name(reason->Reason).substr(21) + " " + reason->PlayerID +
               (reason->PlayerInitiated ? " asked" : "");
    }

    std::shared_ptr<Session> session;  ///< the latest one
    std::vector<std::string> said;     ///< the client's requests on all sessions
    // Declared after the fields that the server's handler fills, so it is destroyed before them.
    // `lobbies` refers into it and must come later.
    platform::TestClient client{{CreateManager<NotificationsManager>,
                                 CreateManager<platform::PlayerProfileManager>,
                                 CreateManager<FerroxManager>, CreateManager<DuoLobbyManager2>}};
    DuoLobbyManager2& lobbies = client.Get<DuoLobbyManager2>();
};

/// Describes a lobby: its version, both seats ("+" if the player is connected), and what is known
/// of their heroes and of the game mode.
std::string Seen(const DuoLobbyPtr& lobby) {
    if (!lobby) return "none";
    std::string text = std::to_string(lobby->LobbyVersion());
    for (const auto& player : {lobby->Host(), lobby->Guest()}) {
        text += " " + player->PlayerID() + (player->IsConnected() ? "+" : "");
        // Without a suffix, the data is either absent or can't be read as this type, which differs
        // from a player who "waits".
        if (const auto data = player->TryGetPlayerData<PlayerData>()) {
            text += data->ready() ? "(ready)" : "(waits)";
        }
    }
    const auto mode = lobby->TryGetGameModeData<GameMode>();
    return mode ? text + " " + mode->id() : text;
}

TEST_F(DuoLobbyManager2Test, AcceptsRecordsAndEventsInAnyOrder) {
    const auto data = [](const char* player, const google::protobuf::Message* what) {
        PlayerEvent event;
        event.set_type(PLAYER_EVENT_TYPE_PLAYER_DATA);
        event.set_lobby_i_d("A");
        event.set_player_i_d(player);
        // Null leaves the field unset, which the steps below expect to clear the player's earlier
        // data.
        if (what) *event.mutable_player_data() = Pack(*what);
        return event;
    };
    auto joined = data("you", nullptr);
    joined.set_type(PLAYER_EVENT_TYPE_JOINED);
    PlayerData ready;
    ready.set_ready(true);
    GameMode ranked;
    ranked.set_id("ranked");
    // Mentions neither seat, so it also checks that an update keeps the seats it leaves out.
    auto withMode = Event("lobby_i_d: 'A' lobby_version: 6 info {}");
    *withMode.mutable_lobby()->mutable_info()->mutable_game_mode_data() = Pack(ranked);
    // The byte 0xff announces a varint that never continues, so the data still names its type but
    // can't be parsed.
    auto damaged = withMode;
    damaged.mutable_lobby()->mutable_info()->mutable_game_mode_data()->set_value("\xff");
    // Well-formed data, but a `PlayerData` where a `GameMode` is expected.
    auto other = withMode;
    *other.mutable_lobby()->mutable_info()->mutable_game_mode_data() = Pack(ready);
    const std::string both = "info {} " + meThere + youExpected;

    const auto step = [](const google::protobuf::Message& event, std::string seen) {
        return std::pair(InNotification(event), std::move(seen));
    };
    // The steps build on each other, so their order matters. A lobby appears only once it has an
    // ID and both seats. Version 4 is ignored after 5, but a second version 5 is applied: it turns
    // "you+" back into "you" and still keeps "(ready)". Missing or empty parts keep their old
    // values, whereas unreadable data replaces good data. Once the match has started, a join event
    // no longer marks the guest as connected. Events about "B" leave "A" in place.
    const std::pair<Notification, std::string> steps[] = {
        step(joined, "none"),
        step(Event("lobby_i_d: 'A' lobby_version: 4 info {} guest {player_i_d: 'me'}"), "none"),
        step(Event("info {} " + meThere), "none"),
        step(Event("lobby_i_d: 'A' lobby_version: 5 " + both), "5 me+ you"),
        step(Event("lobby_i_d: 'A' lobby_version: 4 info {} host {player_i_d: 'me'}"), "5 me+ you"),
        step(joined, "5 me+ you+"),
        step(data("you", &ready), "5 me+ you+(ready)"),
        step(data("him", &ready), "5 me+ you+(ready)"),
        step(data("you", &ranked), "5 me+ you+"),
        step(data("you", &ready), "5 me+ you+(ready)"),
        step(Event("lobby_i_d: 'A' lobby_version: 5 " + both), "5 me+ you(ready)"),
        step(data("you", nullptr), "5 me+ you"),
        step(withMode, "6 me+ you ranked"),
        step(Event("lobby_i_d: 'A' lobby_version: 6 info {}"), "6 me+ you ranked"),
        step(damaged, "6 me+ you"),
        step(withMode, "6 me+ you ranked"),
        step(other, "6 me+ you"),
        step(Event("lobby_i_d: 'A' lobby_version: 7 " + meThere + "guest {}"), "7 me+ you"),
        step(Event("lobby_i_d: 'A' lobby_version: 7 info {match_started_at {}}"), "7 me+ you"),
        step(joined, "7 me+ you"),
        step(Event("lobby_i_d: 'B' lobby_version: 1 info {}" + youExpected), "7 me+ you"),
        step(Event("lobby_i_d: 'B'", LOBBY_EVENT_TYPE_DESTROYED), "7 me+ you"),
        step(Event("lobby_i_d: 'A'", LOBBY_EVENT_TYPE_DESTROYED), "none"),
    };
    for (const auto& [event, seen] : steps) {
        // The result is read straight after this call, so the manager has to apply the event
        // before it returns.
        client.Get<NotificationsManager>().InternalNotify(event);
        EXPECT_EQ(Seen(lobbies.CurrentLobby()), seen) << event.ShortDebugString();
    }
}

TEST_F(DuoLobbyManager2Test, SendsMessagesOnTheStreamOfTheCurrentLobby) {
    const DuoLobbyPtr lobby = Join();
    // Connecting to the current lobby again returns the same object and sends nothing, or the
    // count of six below would be wrong.
    EXPECT_EQ(lobbies.Connect("A").Get(), lobby);
    // Long enough for one ping, which becomes `said[1]`.
    client.Clock.Advance(10s);
    PlayerData ready;
    ready.set_ready(true);
    lobby->UpdateLobbyPlayerData(ready, nullptr).Get();
    lobbies.AckStartMatch().Get();
    const auto other = lobbies.Connect("B");
    // The old lobby is given up at once, before the server has answered for "B".
    EXPECT_EQ(lobbies.CurrentLobby(), nullptr);
    base::MainThread::PumpUntil([&] { return said.size() == 6; });
    EXPECT_EQ(said[0], "join_request { lobby_i_d: \"A\" app_version: \"1\" }");
    EXPECT_EQ(said[1], "ping_request { }");
    // `said` holds text, so the request is parsed again to compare the packed bytes.
    EXPECT_EQ(Parse<SessionRequest>(said[2]).update_player_data_request().player_data().value(),
              ready.SerializeAsString());
    EXPECT_EQ(said[3], "start_match_ack_request { }");
    EXPECT_EQ(said[4], "leave_request { }");
    EXPECT_EQ(said[5], "join_request { lobby_i_d: \"B\" app_version: \"1\" }");

    // Waiting for a lobby ends with a timeout.
    client.Clock.Advance(29s);
    // The limit is 30 seconds: the task is still waiting after 29 and fails one second later.
    EXPECT_FALSE(other.IsDone());
    client.Clock.Advance(1s);
    EXPECT_THROW(other.Get(), base::TimeoutError);
    // A newer `Connect` cancels the one still waiting, and so does a logout. Neither has to wait
    // for the timeout.
    const auto third = lobbies.Connect("C");
    const auto fourth = lobbies.Connect("D");
    EXPECT_THROW(third.Get(), base::CancelledError);
    lobbies.OnLogout().Get();
    EXPECT_THROW(fourth.Get(), base::CancelledError);
}

TEST_F(DuoLobbyManager2Test, EventsOfAnEarlierLobbyDoNotAffectTheCurrentOne) {
    const DuoLobbyPtr old = Join();
    const auto joining = lobbies.Connect("B");
    // Until the join for "B" is handled, `session` is still the stream of "A", and the event would
    // go out on the wrong one.
    base::MainThread::PumpUntil([&] { return said.back().find("\"B\"") != std::string::npos; });
    session->Send(InNotification(Event("lobby_i_d: 'B' info {} " + meThere + youExpected)));
    const DuoLobbyPtr present = joining.Get();
    // Moving to another lobby counts as the player's own request to leave.
    EXPECT_EQ(Reason(old), "PLAYER_LEFT me asked");

    const size_t before = said.size();
    old->UpdateLobbyPlayerData(PlayerData(), nullptr).Get();
    old->UpdateLobbyGameModeData(GameMode()).Get();
    old->LeaveLobby().Get();
    // A marker: the three calls on the old lobby must send nothing, so this acknowledgement has to
    // be the first new request.
    lobbies.AckStartMatch().Get();
    base::MainThread::PumpUntil([&] { return said.size() > before; });
    EXPECT_EQ(said[before], "start_match_ack_request { }");

    // Late events about the old lobby don't lead back to it either.
    LobbyStartMatchEvent start;
    start.set_lobby_i_d("A");
    *start.mutable_start_match_data() = Pack(DuelSetup());
    Tell(start);
    // Version 9 is newer than anything known of "A", so the event can't be dropped merely for
    // being outdated.
    Tell(Event("lobby_i_d: 'A' lobby_version: 9 info {} " + meThere));
    EXPECT_EQ(lobbies.CurrentLobby(), present);
    EXPECT_FALSE(base::FirstAsync(lobbies.CurrentLobbyCustomNotificationsAsObservable()).Get());
}

TEST_F(DuoLobbyManager2Test, ALobbyWhoseStreamIsLostEndsWithAReason) {
    // Names no lobby, yet the first case expects it to count for the lobby whose stream carries
    // it.
    LobbyStartMatchEvent start;
    *start.mutable_start_match_data() = Pack(DuelSetup());
    // The lobby ends in success only if the match has started and the stream closes without an
    // error. Otherwise the player counts as having left, but not by request.
    const std::tuple<bool, grpc::StatusCode, std::string> cases[] = {
        {true, grpc::OK, "SUCCESS me"},
        {true, grpc::UNAVAILABLE, "PLAYER_LEFT me"},
        {false, grpc::OK, "PLAYER_LEFT me"},
    };
    for (const auto& [hasStarted, code, reason] : cases) {
        const DuoLobbyPtr lobby = Join();
        if (hasStarted) session->Send(InNotification(start));
        session->Close(code);
        const base::UtcTime lost = base::Clock::Now();
        while (Reason(lobby).empty()) client.Clock.Advance(1s);
        // The lobby survives the loss for at least five seconds, which leaves time to reconnect.
        EXPECT_GE(base::Clock::Now() - lost, 5s);
        EXPECT_EQ(Reason(lobby), reason);
        EXPECT_EQ(lobbies.CurrentLobby(), nullptr);
    }
}

TEST_F(DuoLobbyManager2Test, APlayerWhoReconnectsStaysInTheLobby) {
    const auto loseAndComeBack = [this] {
        session->Close(grpc::UNAVAILABLE);
        const size_t before = said.size();
        base::Task<DuoLobbyPtr> back;
        // `Connect` is repeated because a finished task only means that the loss hasn't been
        // noticed yet. A pending task together with a new request shows that a second stream is in
        // use.
        base::MainThread::PumpUntil([&] {
            back = lobbies.Connect("A");  // returns the old session until the loss is noticed
            return !back.IsDone() && said.size() > before;
        });
        return back;
    };
    const DuoLobbyPtr lobby = Join();
    const auto back = loseAndComeBack();
    session->Send(InNotification(Event("lobby_i_d: 'A' info {} " + meThere)));
    EXPECT_EQ(back.Get(), lobby);
    // Longer than the five seconds after which a lost lobby may end, so reconnecting must have
    // called that off.
    client.Clock.Advance(6s);
    EXPECT_EQ(lobbies.CurrentLobby(), lobby);
    EXPECT_EQ(Reason(lobby), "");

    // Joining another lobby means leaving this one.
    const auto again = loseAndComeBack();
    session->Close();
    EXPECT_THROW(again.Get(), base::InvalidOperationError);
    // The lobby ends immediately, without the usual delay. As its stream was already lost, the
    // reason lacks "asked", unlike when the player moves on from a working stream.
    const auto other = lobbies.Connect("B");
    EXPECT_EQ(Reason(lobby), "PLAYER_LEFT me");
}

TEST_F(DuoLobbyManager2Test, ALobbyExpiresByTheServersClock) {
    const auto lobby = Join(
        "expires_at {seconds: " + std::to_string((base::Clock::Now() + 60s).UnixSeconds()) + "}");
    // Every reply contains the server's time, even one that arrives late.
    const auto pass = [&](int seconds) {
        for (; seconds > 0; --seconds) {
            // Lets pending work finish before each second passes, so that replies aren't made late
            // by the test's own clock.
            base::RunFramesUntil([&] { return client.Root->IsIdle(); });
            client.Clock.Advance(1s);
        }
    };
    pass(30);
    // With the server 10 seconds behind, a lobby due after 60 seconds lasts 70 on the client's
    // clock. It must still exist after 30 + 30 seconds and be gone after 71.
    client.Server.SetClock([] { return base::Clock::Now() - 10s; });
    client.Get<platform::ClockManager>().Sync().Get();
    pass(30);
    EXPECT_EQ(Reason(lobby), "");
    pass(11);
    EXPECT_EQ(Reason(lobby), "DESTROYED_TIMEOUT ");
    EXPECT_EQ(lobbies.CurrentLobby(), nullptr);
}

TEST_F(DuoLobbyManager2Test, KnowsWhetherThePlayerEndedTheLobby) {
    // The same event serves both halves of the test. Only what the player did before it decides
    // whether the reason includes "asked".
    auto destroyed = Event("lobby_i_d: 'A'", LOBBY_EVENT_TYPE_DESTROYED);
    destroyed.set_destroy_reason(LOBBY_DESTROY_REASON_PLAYER_LEFT);
    destroyed.set_player_i_d("me");
    DuoLobbyPtr lobby = Join();
    lobby->LeaveLobby().Get();
    session->Send(InNotification(destroyed));
    base::MainThread::PumpUntil([&] { return !lobbies.CurrentLobby(); });
    EXPECT_EQ(Reason(lobby), "PLAYER_LEFT me asked");

    // A refused request has no effect.
    client.Server.Handle(
        DuoLobbyServiceMethods::DestroyLobby,
        [](const DestroyLobbyRequest&, localserver::Call&) -> DestroyLobbyResponse {
            // The error type travels as a detail of the gRPC error, and the client is expected to
            // hand it on in a `DuoLobbyException`.
            LobbyError error;
            error.set_error_type(LOBBY_ERROR_TYPE_NOT_LOBBY_MEMBER);
            throw localserver::Error(grpc::PERMISSION_DENIED, "not yours").With(error);
        });
    // Having left "A" doesn't prevent joining it again.
    lobby = Join();
    try {
        lobby->DestroyLobby().Get();
        ADD_FAILURE();
    } catch (const DuoLobbyException& error) {
        EXPECT_EQ(error.LobbyErrorType, LOBBY_ERROR_TYPE_NOT_LOBBY_MEMBER);
    }
    Tell(destroyed);
    EXPECT_EQ(Reason(lobby), "PLAYER_LEFT me");
}

TEST_F(DuoLobbyManager2Test, ALogoutDropsLobbiesAndLateReplies) {
    client.Server.Handle(DuoLobbyServiceMethods::CreateOrJoin,
                         [](const CreateOrJoinRequest& request, localserver::Call&) {
                             CreateOrJoinResponse response;
                             // Builds the ID from the request, so "you" and version "1" give
                             // "you1". The join request below thereby proves that both values
                             // reached the server.
                             response.set_lobby_i_d(request.guest_i_d() + request.app_version());
                             return response;
                         });
    const DuoLobbyPtr lobby = Join();
    // Keeps the reply back until `release` is called, so that the logout happens while the call is
    // under way.
    const auto release = client.Server.HoldNext(DuoLobbyServiceMethods::CreateOrJoin);
    const auto late = lobbies.CreateOrJoinLobby("you", "");
    lobbies.OnLogout().Get();
    EXPECT_EQ(Reason(lobby), "PLAYER_LEFT me");
    release();
    // The reply belongs to the login that has ended, so it must not lead to a join.
    EXPECT_THROW(late.Get(), base::CancelledError);
    Tell(Event("lobby_i_d: 'A' info {} " + meThere));
    EXPECT_EQ(lobbies.CurrentLobby(), nullptr);

    lobbies.OnLogin().Get();
    const auto created = lobbies.CreateOrJoinLobby("you", "");
    // Counts the requests since the start of the test, including the join of "A". No lobby event
    // follows, so `created` stays unfinished and only its join request is checked.
    base::MainThread::PumpUntil([&] { return said.size() == 3; });
    EXPECT_EQ(said.back(), "join_request { lobby_i_d: \"you1\" app_version: \"1\" }");
    client.Get<FerroxManager>().SetAppVersion("");
    EXPECT_THROW(lobbies.CreateOrJoinLobby("you", "").Get(), base::InvalidOperationError);
}

}  // namespace
}  // namespace modes
