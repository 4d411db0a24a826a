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

/// Pushes messages to the clients whose notification streams are open, in order. Each is kept until
/// the client has acknowledged it, and sent again on the player's next stream. Features push to a
/// player by `Player::Push`. Any thread.
class NotificationsService {
public:
    using Notification = zek::services::notifications::common::v1::Notification;
    using StreamRequest = zek::services::notifications::common::v1::StreamRequest;

    explicit NotificationsService(Server& server);
    ~NotificationsService();

    /// Sends to everybody. While no stream is open it waits for the next one.
    void Push(const Notification& notification);
    /// Sends a message to everybody, with an id of its own.
    void Push(const google::protobuf::Message& payload);
    /// Sends a message to the clients of one player.
    void Push(const std::string& playerId, const google::protobuf::Message& payload);

    /// The player has logged in, and fetches what those pushes would tell.
    void Forget(const std::string& playerId);

    /// Whether a client of the player's listens.
    bool IsConnected(const std::string& playerId) const;
    /// Whether anybody else's does.
    bool IsOtherConnected(const std::string& playerId) const;

    /// Ends all streams.
    void Close(grpc::StatusCode code);

    /// What clients write on their streams.
    base::Observable<StreamRequest> Requests() const { return _requests; }

private:
    using ClientStream = Stream<StreamRequest, Notification>;
    struct Kept {
        std::string PlayerId;  ///< empty: for whoever comes first
        Notification Message;
    };

    void Open(const std::shared_ptr<ClientStream>& stream);
    void OnRequest(const std::string& playerId, const StreamRequest& request);
    std::vector<std::shared_ptr<ClientStream>> Streams() const;
    /// Sends to the player, or to everybody if the id is empty.
    void Send(const std::string& playerId, const Notification& notification);

    const Server& _server;
    const base::Subject<StreamRequest> _requests;
    mutable std::recursive_mutex _lock;  ///< held while sending, which keeps the order
    std::vector<std::shared_ptr<ClientStream>> _streams;
    std::vector<Kept> _kept;
    int _lastId = 0;
};

/// A message as the payload of another.
void Pack(const google::protobuf::Message& message,
          zek::services::notifications::common::v1::Notification& notification);

}  // namespace localserver
