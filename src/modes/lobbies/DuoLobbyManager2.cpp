/*
 * Holds the player's streaming session with one lobby and mirrors the lobbies that the server
 * reports. Connect creates a session, Replace swaps it in, and Run opens its stream and reads it.
 * What it reads goes through the NotificationsManager and comes back to the event handlers, which
 * update `_lobbies` and offer a lobby as the current one. Remove ends a lobby, be it destroyed,
 * expired, left or replaced. `_left` keeps late events from reviving such a lobby, and `_leaving`
 * marks those whose end the player asked for. Subscribers may call back in while changes are
 * published, so the order of steps matters throughout.
 */
#include "modes/lobbies/DuoLobbyManager2.h"

#include <functional>

#include "base/MainThread.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/duo_lobbies/common/duo_lobbies.pb.h"
#include "multiplayer/assets/duo_lobbies/common/events.pb.h"
#include "multiplayer/services/duo_lobbies/game/v2/services.pb.h"
#include "platform/core/Root.h"
#include "platform/core/net/StreamConnection.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/framework/common/richerror.pb.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace modes {

using namespace std::chrono_literals;
using namespace multiplayer::assets::duo_lobbies::common;
using namespace multiplayer::services::duo_lobbies::game::v2;
using platform::LogLevel;
using zek::assets::proto2any::common::Pack;

namespace {

constexpr base::Ticks PingInterval = 10s;
// Counted from the call of Connect, so it includes the time that the last stream takes to close.
constexpr base::Ticks ConnectTimeout = 30s;
/// How long a lobby is kept after its stream has ended, so that the server can still send the
/// reason.
constexpr base::Ticks RemovalDelay = 5s;

}  // namespace

/// The player's connection to one lobby. If the session is dropped, everybody who is waiting for
/// `Joined` gets an error.
struct DuoLobbyManager2::Session {
    using Connection = platform::StreamConnection<SessionRequest, Notification>;

    explicit Session(std::string lobbyID) : LobbyID(std::move(lobbyID)) {}

    const std::string LobbyID;
    // Completed once: with the lobby when the player is connected to it, or with an error on a
    // timeout or at the end of the stream. Later attempts have no effect.
    const base::TaskCompletionSource<DuoLobbyPtr> Joined;
    std::shared_ptr<Connection> Stream;  ///< null before it is opened, and once it has ended
    std::optional<LobbyDestroyReason> EndReason;  ///< set when the stream has ended
    base::Subscription Pings;
    /// Stops waiting for the lobby, or removes a lobby that has lost its stream.
    base::Subscription Timer;
};

DuoLobbyManager2::DuoLobbyManager2(platform::Root& root)
    : Manager(root, "duo_lobby2"),
      _client{root.CallInvoker()},
      _ends(
          root,
          [this](const std::vector<std::string>& ended) {
              for (const std::string& lobbyID : ended) {
                  Remove(lobbyID, LOBBY_DESTROY_REASON_DESTROYED_TIMEOUT, "");
              }
          },
          0s) {}

DuoLobbyManager2::~DuoLobbyManager2() = default;

void DuoLobbyManager2::Init() {
    Follow(&DuoLobbyManager2::OnLobbyEvent);
    Follow(&DuoLobbyManager2::OnPlayerEvent);
    Follow(&DuoLobbyManager2::OnStartMatch);
    // Turns the error details that the server attaches to a failed call into an exception that
    // carries their type.
    Root().RegisterException<LobbyError>([](const auto& status, const LobbyError& error) {
        return DuoLobbyException(status.message(), error.error_type());
    });
}

base::Task<> DuoLobbyManager2::Shut() {
    // Ends the subscriptions first, so that no event can add lobbies again while the logout clears
    // them.
    _subs.Clear();
    return OnLogout();
}

base::Task<> DuoLobbyManager2::OnLogin() {
    Forget();
    // From here on, events are let through; Follow drops them while `_player` is empty.
    _player = Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID();
    co_return;
}

base::Task<> DuoLobbyManager2::OnLogout() {
    Forget();
    // Forget may just have closed a stream. Waiting for it lets the leave request go out before
    // the logout completes.
    if (_closing) co_await _closing.Ended();
}

void DuoLobbyManager2::Forget() {
    // Emptied before anything else, so that events are ignored from now on and a CreateOrJoinLobby
    // that is under way notices the change. The lobbies still need the ID for their end.
    const std::string player = std::exchange(_player, "");
    Replace(nullptr);
    _startMatchData.SetValue(nullptr);
    // Starts from the beginning each time, because Remove informs subscribers, who may change the
    // map. `_left` is kept, so late events about these lobbies are ignored even after the next
    // login.
    while (!_lobbies.empty()) {
        Remove(_lobbies.begin()->first, LOBBY_DESTROY_REASON_PLAYER_LEFT, player);
    }
    _leaving.clear();
}

// Events from the server.

/// The session's events arrive on the main thread and are handled immediately, because they must be
/// processed before the session's end is. Other events may arrive on any thread.
template <class T>
void DuoLobbyManager2::Follow(void (DuoLobbyManager2::*handle)(const T&)) {
    const auto events =
        Root().MustGetManagerOfType<platform::NotificationsManager>().ObserveNotification<T>();
    const auto take = [this, handle](const T& event) {
        // Checked when the event is handled, not when it arrives. An event that was still on its
        // way to the main thread during a logout is dropped.
        if (!_player.empty()) (this->*handle)(event);
    };
    const auto isHere = [](const T&) { return base::MainThread::IsCurrent(); };
    _subs.Add(events.Where(isHere).Subscribe(take));
    // The filter has to come before the switch to the main thread; after it, each event would seem
    // to have arrived there.
    _subs.Add(events.Where(std::not_fn(isHere)).ObserveOnMainThread().Subscribe(take));
}

void DuoLobbyManager2::OnLobbyEvent(const LobbyEvent& event) {
    Logger().Logf(LogLevel::Info, "DuoLobbyManager2: Received lobby event {0}",
                  event.ShortDebugString());
    const std::string& lobbyID = event.lobby().lobby_i_d();
    if (lobbyID.empty()) return;
    if (event.type() == LOBBY_EVENT_TYPE_CREATED || event.type() == LOBBY_EVENT_TYPE_UPDATED) {
        // Without this check, an update that was sent before the lobby's end would create the
        // lobby again.
        if (!_left.contains(lobbyID)) AddOrUpdate(event.lobby());
    } else if (event.type() == LOBBY_EVENT_TYPE_DESTROYED) {
        Remove(lobbyID, event.destroy_reason(), event.player_i_d());
    }
}

void DuoLobbyManager2::OnPlayerEvent(const PlayerEvent& event) {
    Logger().Logf(LogLevel::Info, "DuoLobbyManager2: Received player event {0}",
                  event.ShortDebugString());
    const auto found = _lobbies.find(event.lobby_i_d());
    if (found == _lobbies.end() || found->second->Started() || _left.contains(found->first)) return;
    // Keeps the lobby alive, since a subscriber to the event may remove it from the map.
    const LobbyPtr lobby = found->second;
    lobby->OnEvent(event);
    OfferAsCurrent(lobby);
}

void DuoLobbyManager2::OnStartMatch(const LobbyStartMatchEvent& event) {
    Logger().Logf(LogLevel::Info, "DuoLobbyManager2: Received start match event for lobby {0}",
                  event.lobby_i_d());
    if (_left.contains(event.lobby_i_d())) return;
    // OnSessionEnd also uses this value to tell a started match from a lobby that was left.
    _startMatchData.OnNext(
        std::make_shared<const zek::assets::proto2any::common::Any>(event.start_match_data()));
}

void DuoLobbyManager2::AddOrUpdate(const Lobby& data) {
    // Creates an empty entry for an unknown ID, which is filled at once.
    LobbyPtr& known = _lobbies[data.lobby_i_d()];
    if (!known) {
        known = std::make_shared<DuoLobbyWithState>(
            std::static_pointer_cast<DuoLobbyManager2>(shared_from_this()), data.lobby_i_d(),
            _player);
    }
    // A copy, because `known` refers into the map and OnData may lead a subscriber to remove the
    // entry.
    const LobbyPtr lobby = known;
    const int32_t version = lobby->LobbyVersion();
    // Data that is turned down just causes a warning. The steps below still run with what the
    // lobby holds.
    if (!lobby->OnData(Root().MustGetManagerOfType<platform::PlayerProfileManager>(), data)) {
        Logger().Logf(
            LogLevel::Warn,
            "Received out of date lobby data. Current version: {0}, Received version: {1}", version,
            data.lobby_version());
    }
    // A subscriber may have ended the lobby.
    if (!_lobbies.contains(lobby->LobbyID())) return;
    // Must follow the check above, or the watch would get an entry for a lobby that is gone.
    _ends.Set(lobby->LobbyID(), lobby->ExpiresAt());
    OfferAsCurrent(lobby);
}

void DuoLobbyManager2::OfferAsCurrent(const LobbyPtr& lobby) {
    if (!lobby->Self() || !lobby->Self()->IsConnected()) {
        Logger().Logf(LogLevel::Warn,
                      "DuoLobbyManager2: Not updating current lobby subject since local player {0} "
                      "is not connected to the lobby {1}",
                      _player, lobby->LobbyID());
        return;
    }
    // Remembered before publishing, as a subscriber may connect to another lobby. The result then
    // still goes to the session that was waiting for this one.
    const SessionPtr session = _session;
    _currentLobby.OnNext(lobby);
    if (!session || session->LobbyID != lobby->LobbyID()) return;
    // Just the first success ends the connect timeout. Later updates leave the timer alone, which
    // may by then be the one that OnSessionEnd has set.
    if (session->Joined.TrySetResult(lobby)) session->Timer.End();
}

void DuoLobbyManager2::Remove(const std::string& id, LobbyDestroyReason reason,
                              const std::string& playerID) {
    const std::string lobbyID = id;  // `id` may belong to the lobby that is removed
    Logger().Logf(LogLevel::Info, "DuoLobbyManager2: Removing lobby {0} reason {1} playerID {2}",
                  lobbyID, LobbyDestroyReason_Name(reason), playerID);
    _ends.Set(lobbyID, std::nullopt);
    // Marked before subscribers hear of the end, so that nothing they trigger can bring the lobby
    // back.
    _left.insert(lobbyID);
    // Empty if no data has arrived for this lobby yet. The session and the sets are still cleaned
    // up.
    const auto lobby = _lobbies.extract(lobbyID);
    const bool isAskedFor = _leaving.erase(lobbyID) > 0;
    const DuoLobbyPtr current = CurrentLobby();
    if (lobby) lobby.mapped()->End({reason, playerID, isAskedFor});
    if (_session && _session->LobbyID == lobbyID) {
        // Also clears the current lobby. It doesn't lead back here, because Replace calls Remove
        // just when another lobby takes over.
        Replace(nullptr);
    } else if (current && current->LobbyID() == lobbyID) {
        _currentLobby.SetValue(nullptr);
    }
}

// The session.

base::Task<DuoLobbyPtr> DuoLobbyManager2::Connect(std::string lobbyID) {
    // Callers for the same lobby share one session, even while it is being set up. A session whose
    // stream has ended is replaced by a new one.
    if (_session && !_session->EndReason && _session->LobbyID == lobbyID) {
        return _session->Joined.Task();
    }
    // The player is coming back, so events about this lobby must count again.
    _left.erase(lobbyID);
    const auto session = std::make_shared<Session>(std::move(lobbyID));
    // The session owns this timer, so a strong pointer in the callback would keep the session
    // alive through itself.
    session->Timer = base::Timer(ConnectTimeout).Subscribe([this, weak = std::weak_ptr(session)] {
        const SessionPtr waiting = weak.lock();
        if (!waiting || waiting != _session) return;
        // Set before the session is dropped, so that those who wait get a timeout and not the
        // error of a dropped session.
        waiting->Joined.TrySetError(std::make_exception_ptr(base::TimeoutError()));
        Replace(nullptr);
    });
    const auto joined = session->Joined.Task();
    Replace(session);
    return joined;
}

void DuoLobbyManager2::Replace(SessionPtr next) {
    // Swapped first, so that whatever runs below already sees the new session.
    const SessionPtr last = std::exchange(_session, next);
    _heldNotifications.clear();
    // Going from A to B, or from A to none, marks A as left. Reconnecting to A doesn't, as its
    // events are still wanted.
    if (last && (!next || next->LobbyID != last->LobbyID)) _left.insert(last->LobbyID);
    if (last && last->Stream) {
        SessionRequest leave;
        leave.mutable_leave_request();
        (void)last->Stream->Write(std::move(leave));
        // Run waits for this before it opens the next stream.
        _closing = last->Stream->Close(true);
    }
    // Subscribers to the following changes may connect to yet another lobby.
    if (last && next && next->LobbyID != last->LobbyID) {
        // Counts as the player's wish just if the stream was still in use. If it had ended by
        // itself, the lobby gets the reason recorded then.
        if (!last->EndReason) _leaving.insert(last->LobbyID);
        Remove(last->LobbyID, last->EndReason.value_or(LOBBY_DESTROY_REASON_PLAYER_LEFT), _player);
    }
    // A value left over from the last lobby would make OnSessionEnd report success for the new
    // one.
    if (next) _startMatchData.SetValue(nullptr);
    _currentLobby.SetValue(nullptr);
    // If a subscriber has replaced the session meanwhile, that call has already started its own
    // Run.
    if (next && next == _session) (void)Run(next);
}

// Holds the session weakly while it waits, so that Replace can drop it at any time. Each wait is
// therefore followed by a check.
base::Task<> DuoLobbyManager2::Run(std::weak_ptr<Session> weak) {
    const auto hold = Hold();
    // The server must learn that the player has left the last lobby before it hears of this one.
    const base::Task<> closing = _closing;
    if (closing) co_await closing.Ended();

    // Held separately from the session, so that the read loop can finish after the session is
    // gone.
    std::shared_ptr<Session::Connection> stream;
    if (const SessionPtr session = weak.lock()) {
        stream = std::make_shared<Session::Connection>(_client.Session(), Logger());
        session->Stream = stream;
        session->Pings = base::Interval(PingInterval).Subscribe([this] {
            // Skips the ping but keeps the interval running, so pings resume by themselves.
            if (_pingPaused) return;
            SessionRequest ping;
            ping.mutable_ping_request();
            (void)Write(std::move(ping));
        });
        SessionRequest join;
        join.mutable_join_request()->set_lobby_i_d(session->LobbyID);
        join.mutable_join_request()->set_app_version(
            Root().MustGetManagerOfType<FerroxManager>().AppVersion());
        (void)Write(std::move(join));
    } else {
        co_return;
    }

    std::exception_ptr error;
    try {
        while (const auto notification = co_await stream->Next()) {
            // A replaced session's stream is still read to its end, but its notifications no
            // longer count.
            if (!weak.expired()) OnNotification(*notification);
        }
    } catch (const std::exception& failure) {
        // A stream that was dropped may well fail while closing, which is no news to anyone.
        if (weak.expired()) co_return;
        Logger().Logf(LogLevel::Warn, "DuoLobbyManager2: Connect stream error {0}", failure);
        error = std::current_exception();
    }
    if (const SessionPtr session = weak.lock()) OnSessionEnd(*session, error);
}

void DuoLobbyManager2::OnNotification(const Notification& notification) {
    if (_notificationsPaused) {
        _heldNotifications.push_back(notification);
    } else {
        Root().MustGetManagerOfType<platform::NotificationsManager>().InternalNotify(notification);
    }
}

void DuoLobbyManager2::DebugPauseSessionNotifications(bool paused) {
    _notificationsPaused = paused;
    if (paused) return;
    // Emptied first. If a handler pauses again during this loop, OnNotification holds the
    // remaining ones anew, in the same order.
    for (const Notification& notification : std::exchange(_heldNotifications, {})) {
        OnNotification(notification);
    }
}

void DuoLobbyManager2::OnSessionEnd(Session& session, const std::exception_ptr& error) {
    // A match counts as started if its data has arrived and the stream ended without an error.
    const bool hasStarted = !error && _startMatchData.Value();
    const auto reason =
        hasStarted ? LOBBY_DESTROY_REASON_SUCCESS : LOBBY_DESTROY_REASON_PLAYER_LEFT;
    // With no stream, Replace sends no leave request and Write does nothing.
    session.Stream = nullptr;
    session.Pings.End();
    session.EndReason = reason;
    // Until this fires, a destroy event can still remove the lobby with the server's own reason.
    // Afterwards, the reason worked out here is used.
    session.Timer = base::Timer(RemovalDelay).Subscribe([this, lobbyID = session.LobbyID, reason] {
        Remove(lobbyID, reason, _player);
    });
    // Has no effect once the player has joined. If the stream breaks after 12 seconds of
    // connecting, the callers learn it now and not at the 30 second timeout.
    session.Joined.TrySetError(
        error ? error
              : std::make_exception_ptr(base::InvalidOperationError("The lobby has closed")));
}

base::Task<> DuoLobbyManager2::Write(SessionRequest request) {
    // A copy, because the session may be replaced during the wait. Without an open stream, the
    // request is dropped.
    const auto stream = _session ? _session->Stream : nullptr;
    if (!stream) co_return;
    const auto hold = Hold();
    try {
        co_await stream->Write(request);
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Warn, "DuoLobbyManager2: Write Failed! rpc call {0}, err {1}",
                      request.ShortDebugString(), error);
    }
}

base::Task<> DuoLobbyManager2::WriteTo(const std::string& lobbyID, SessionRequest request) {
    // The stream belongs to one lobby, so a request meant for another must not be written to it.
    // The caller gets a completed task.
    if (!_session || _session->LobbyID != lobbyID) return base::Task<>::FromResult();
    return Write(std::move(request));
}

// Requests of the player.

base::Task<DuoLobbyPtr> DuoLobbyManager2::CreateOrJoinLobby(std::string guestID,
                                                            std::string lobbyID) {
    const auto hold = Hold();
    CreateOrJoinRequest request;
    request.set_app_version(Root().MustGetManagerOfType<FerroxManager>().AppVersion());
    if (request.app_version().empty()) throw base::InvalidOperationError("AppVersion is not set");
    request.set_guest_i_d(std::move(guestID));
    request.set_lobby_i_d(std::move(lobbyID));
    const std::string player = _player;
    const auto reply = co_await _client.CreateOrJoin(std::move(request));
    // The player has logged out or changed during the call, so the session must not be opened for
    // the new state.
    if (player != _player) throw base::CancelledError();
    // Connects to the lobby that the server names, which is how the ID of a newly created one
    // becomes known.
    co_return co_await Connect(reply.lobby_i_d());
}

base::Task<> DuoLobbyManager2::DestroyLobby(std::string lobbyID) {
    const auto hold = Hold();
    // Marked before the call, because the destroy event may arrive before the reply.
    _leaving.insert(lobbyID);
    DestroyLobbyRequest request;
    request.set_lobby_i_d(lobbyID);
    try {
        co_await _client.DestroyLobby(std::move(request));
    } catch (...) {
        // The lobby lives on, so a later end must not count as asked for.
        _leaving.erase(lobbyID);
        throw;
    }
}

base::Task<> DuoLobbyManager2::LeaveLobby(std::string lobbyID) {
    // The lobby stays listed for now. Remove takes the mark when the server's event or the end of
    // the stream finishes the lobby.
    _leaving.insert(lobbyID);
    SessionRequest request;
    request.mutable_leave_request();
    return WriteTo(lobbyID, std::move(request));
}

base::Task<> DuoLobbyManager2::AckStartMatch() {
    SessionRequest request;
    request.mutable_start_match_ack_request();
    return Write(std::move(request));
}

base::Task<> DuoLobbyManager2::UpdateLobbyGameModeData(const std::string& lobbyID,
                                                       const google::protobuf::Message& data) {
    SessionRequest request;
    *request.mutable_update_game_mode_data_request()->mutable_game_mode_data() = Pack(data);
    return WriteTo(lobbyID, std::move(request));
}

base::Task<> DuoLobbyManager2::UpdateLobbyPlayerData(const std::string& lobbyID,
                                                     const google::protobuf::Message& data,
                                                     const google::protobuf::Message* privateData) {
    SessionRequest request;
    auto& update = *request.mutable_update_player_data_request();
    *update.mutable_player_data() = Pack(data);
    // With null, the field stays unset, which the server can tell from empty data.
    if (privateData) *update.mutable_player_private_data() = Pack(*privateData);
    return WriteTo(lobbyID, std::move(request));
}

}  // namespace modes
