#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "localserver/Stream.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace localserver {

class Server;

/// Pushes messages, in order, to the clients with an open notification stream. Each message is kept
/// until the client has acknowledged it, and is sent again on the player's next stream. Features
/// use `Player::Push` to send to a player. Thread-safe.
class NotificationsService {
public:
    using Notification = zek::services::notifications::common::v1::Notification;
    using StreamRequest = zek::services::notifications::common::v1::StreamRequest;

    explicit NotificationsService(Server& server);
    ~NotificationsService();

    /// Sends a notification to all clients. If no stream is open, it is sent on the next one.
    void Push(const Notification& notification);
    /// Sends a message to all clients, with a new notification id.
    void Push(const google::protobuf::Message& payload);
    /// Sends a message to the clients of one player.
    void Push(const std::string& playerId, const google::protobuf::Message& payload);

    /// Drops the player's unacknowledged messages. Called at each login and relogin, because the
    /// client then fetches the current state, which older messages would overwrite.
    void Forget(const std::string& playerId);

    /// True if a client of this player is connected.
    bool IsConnected(const std::string& playerId) const;
    /// True if a client of any other player is connected.
    bool IsOtherConnected(const std::string& playerId) const;

    /// Ends all streams.
    void Close(grpc::StatusCode code);

    /// The messages that clients send on their streams.
    base::Observable<StreamRequest> Requests() const { return _requests; }

private:
    using ClientStream = Stream<StreamRequest, Notification>;
    struct Kept {
        std::string PlayerId;  ///< if empty, for the first player who connects
        Notification Message;
    };

    void Open(const std::shared_ptr<ClientStream>& stream);
    /// Tells the client if the player has logged in elsewhere while it was disconnected. Then ends
    /// the stream and returns true.
    bool EndIfReplaced(ClientStream& stream);
    void OnRequest(const std::string& playerId, const StreamRequest& request);
    std::vector<std::shared_ptr<ClientStream>> Streams() const;
    /// Sends to the player, or to everybody if the id is empty.
    void Send(const std::string& playerId, const Notification& notification);
    /// Keeps the notification until the player has acknowledged it.
    void Keep(const std::string& playerId, const Notification& notification);

    Server& _server;
    const base::Subject<StreamRequest> _requests;
    mutable std::recursive_mutex _lock;  ///< held while sending, to keep the order
    std::vector<std::shared_ptr<ClientStream>> _streams;
    std::vector<Kept> _kept;
    int _lastId = 0;
};

/// Packs a message as the payload of a notification.
void Pack(const google::protobuf::Message& message,
          zek::services::notifications::common::v1::Notification& notification);

}  // namespace localserver
