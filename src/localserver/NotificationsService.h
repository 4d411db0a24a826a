#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "base/Observable.h"
#include "localserver/Stream.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace localserver {

class Server;

/// Pushes messages to the clients whose notification streams are open. Features push to a player by
/// `Player::Push`. Any thread.
class NotificationsService {
public:
    using Notification = zek::services::notifications::common::v1::Notification;
    using StreamRequest = zek::services::notifications::common::v1::StreamRequest;

    explicit NotificationsService(Server& server);
    ~NotificationsService();

    /// To everybody. While no stream is open it waits for the next one.
    void Push(const Notification& notification);
    /// With an id of its own.
    void Push(const google::protobuf::Message& payload);
    /// To the clients of one player.
    void Push(const std::string& playerId, const google::protobuf::Message& payload);

    /// Whether a client of the player's listens.
    bool IsConnected(const std::string& playerId) const;

    /// Ends all streams.
    void Close(grpc::StatusCode code);

    /// What clients write on their streams.
    base::Observable<StreamRequest> Requests() const { return _requests; }

private:
    using ClientStream = Stream<StreamRequest, Notification>;

    std::vector<std::shared_ptr<ClientStream>> Streams() const;
    /// To everybody, if the id is empty.
    void Send(const std::string& playerId, const Notification& notification);

    const Server& _server;
    const base::Subject<StreamRequest> _requests;
    mutable std::recursive_mutex _lock;  ///< held while sending, which keeps the order
    std::vector<std::shared_ptr<ClientStream>> _streams;
    std::vector<std::pair<std::string, Notification>> _waiting;  ///< with their players
    int _lastId = 0;
};

/// A message as the payload of another.
void Pack(const google::protobuf::Message& message,
          zek::services::notifications::common::v1::Notification& notification);

}  // namespace localserver
