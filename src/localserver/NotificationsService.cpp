/*
 * Delivers notifications over long-lived duplex streams and resends those that a client has not
 * acknowledged. A pushed message gets an id and a timestamp, goes to the matching open streams,
 * and is then kept for the players who received it, or for the addressee if nobody did. A newly
 * opened stream first gets what was kept for its player; an acknowledgement or Forget removes kept
 * entries. One recursive lock guards the streams, the kept entries and the id counter, and is held
 * during pushes and replays.
 */
#include "localserver/NotificationsService.h"

#include <algorithm>
#include <set>

#include "base/Guid.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/services/notifications/common/v1/notifications.methods.h"

namespace localserver {

NotificationsService::NotificationsService(Server& server) : _server(server) {
    server.HandleDuplex(
        zek::services::notifications::common::v1::NotificationsServiceMethods::Stream,
        [this](const std::shared_ptr<ClientStream>& stream) { Open(stream); });
    server.Players.SetPushes(
        [this](const std::string& playerId, const google::protobuf::Message& payload) {
            Push(playerId, payload);
        });
}

NotificationsService::~NotificationsService() = default;

// Runs before the stream is registered, so a client with an outdated session neither receives kept
// notifications nor uses them up.
bool NotificationsService::EndIfReplaced(ClientStream& stream) {
    const std::string session = _server.Players.SessionOf(stream.Headers());
    if (session.empty()) return false;
    const std::string current = _server.Players.Run(
        stream.PlayerId(), [](Player& player) { return player.State<Account>().session_id(); });
    if (session == current) return false;
    zek::assets::login::common::LoggedOutNotification loggedOut;
    loggedOut.set_new_session_id(current);
    Notification notification;
    Pack(loggedOut, notification);
    // Sent directly and without an id, so it reaches this stream alone and is not kept for the
    // newer session.
    stream.Send(notification);
    stream.Close();
    return true;
}

void NotificationsService::Open(const std::shared_ptr<ClientStream>& stream) {
    if (EndIfReplaced(*stream)) return;
    const std::string& playerId = stream->PlayerId();
    stream->OnMessage(
        [this, playerId](const StreamRequest& request) { OnRequest(playerId, request); });
    // The raw pointer serves just for comparison. Capturing the shared pointer in the stream's own
    // callback could make the stream keep itself alive.
    stream->OnEnd([this, key = stream.get()] {
        const std::lock_guard lock(_lock);
        std::erase_if(_streams, [key](const auto& open) { return open.get() == key; });
    });
    // Held from registration to the end of the replay, so a concurrent push waits and can't
    // overtake older notifications.
    const std::lock_guard lock(_lock);
    _streams.push_back(stream);
    for (Kept& kept : _kept) {
        if (!kept.PlayerId.empty() && kept.PlayerId != playerId) continue;
        // The first player to connect takes over a notification without an addressee. From then
        // on, that player's acknowledgement removes it.
        kept.PlayerId = playerId;
        stream->Send(kept.Message);
    }
    // Notifications without an id are never acknowledged.
    std::erase_if(_kept, [&](const Kept& kept) {
        return kept.PlayerId == playerId && kept.Message.id().empty();
    });
}

void NotificationsService::OnRequest(const std::string& playerId, const StreamRequest& request) {
    if (request.op() == zek::services::notifications::common::v1::STREAM_OP_ACK) {
        const std::lock_guard lock(_lock);
        std::erase_if(_kept, [&](const Kept& kept) {
            return kept.PlayerId == playerId && kept.Message.id() == request.id();
        });
    }
    // Observers also get the acknowledgements. They are called after the lock is released.
    _requests.OnNext(request);
}

void NotificationsService::Forget(const std::string& playerId) {
    const std::lock_guard lock(_lock);
    // Entries without an addressee stay, because they belong to no player yet.
    std::erase_if(_kept, [&](const Kept& kept) { return kept.PlayerId == playerId; });
}

void NotificationsService::Push(const Notification& notification) { Send("", notification); }

void NotificationsService::Push(const google::protobuf::Message& payload) { Push("", payload); }

void NotificationsService::Push(const std::string& playerId,
                                const google::protobuf::Message& payload) {
    // Covers both the numbering and the sending, so ids go out in ascending order. Send locks
    // again, which needs the recursive mutex.
    const std::lock_guard lock(_lock);
    Notification notification;
    Pack(payload, notification);
    // Clients skip ids that they have seen, so the ids must differ from those of earlier servers.
    static const std::string server = base::NewGuid();
    notification.set_id(server + "-" + std::to_string(++_lastId));
    notification.set_timestamp(_server.Now().UnixMilliseconds());
    Send(playerId, notification);
}

void NotificationsService::Send(const std::string& playerId, const Notification& notification) {
    const std::lock_guard lock(_lock);
    // A set, because a player with two open streams must get one kept entry, not two.
    std::set<std::string> receivers;
    for (const auto& stream : Streams()) {
        if (!playerId.empty() && stream->PlayerId() != playerId) continue;
        if (stream->Send(notification)) receivers.insert(stream->PlayerId());
    }
    // With no receiver, even a notification without an id is kept. After a broadcast that reached
    // somebody, it is kept for the receivers alone, so players who were offline don't get it
    // later.
    if (receivers.empty()) {
        Keep(playerId, notification);
    } else if (!notification.id().empty()) {
        for (const std::string& receiver : receivers) Keep(receiver, notification);
    }
}

void NotificationsService::Keep(const std::string& playerId, const Notification& notification) {
    // Some players never return, and a client may never acknowledge anything.
    constexpr int mostForOne = 1000;
    if (std::ranges::count(_kept, playerId, &Kept::PlayerId) >= mostForOne) {
        // New entries go to the end, so the first match is the oldest: with 1000 kept, the next
        // one displaces the first.
        _kept.erase(std::ranges::find(_kept, playerId, &Kept::PlayerId));
    }
    _kept.push_back({playerId, notification});
}

bool NotificationsService::IsConnected(const std::string& playerId) const {
    const std::lock_guard lock(_lock);
    return std::ranges::any_of(_streams,
                               [&](const auto& stream) { return stream->PlayerId() == playerId; });
}

bool NotificationsService::IsOtherConnected(const std::string& playerId) const {
    const std::lock_guard lock(_lock);
    return std::ranges::any_of(_streams,
                               [&](const auto& stream) { return stream->PlayerId() != playerId; });
}

void NotificationsService::Close(grpc::StatusCode code) {
    for (const auto& stream : Streams()) stream->Close(code, "the stream is closed");
}

/// Returns a copy, because sending to a stream or closing it may end it immediately.
std::vector<std::shared_ptr<NotificationsService::ClientStream>> NotificationsService::Streams()
    const {
    const std::lock_guard lock(_lock);
    return _streams;
}

void Pack(const google::protobuf::Message& message,
          zek::services::notifications::common::v1::Notification& notification) {
    auto& payload = *notification.mutable_payload();
    payload.set_type_url_any("type.googleapis.com/" + message.GetTypeName());
    payload.set_value(message.SerializeAsString());
}

}  // namespace localserver
