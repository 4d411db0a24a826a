#include "localserver/NotificationsService.h"

#include <algorithm>

#include "localserver/Server.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace localserver {

NotificationsService::NotificationsService(Server& server) : _server(server) {
    server.HandleDuplex<StreamRequest, Notification>(
        "zek.services.notifications.common.v1.NotificationsService", "Stream",
        [this](const std::shared_ptr<ClientStream>& stream) {
            stream->OnMessage([this](const StreamRequest& request) { _requests.OnNext(request); });
            stream->OnEnd([this, key = stream.get()] {
                const std::lock_guard lock(_lock);
                std::erase_if(_streams, [key](const auto& open) { return open.get() == key; });
            });
            const std::lock_guard lock(_lock);
            _streams.push_back(stream);
            std::erase_if(_waiting, [&stream](const auto& waiting) {
                const auto& [playerId, notification] = waiting;
                if (!playerId.empty() && playerId != stream->PlayerId()) return false;
                stream->Send(notification);
                return true;
            });
        });
    server.Players.SetPushes(
        [this](const std::string& playerId, const google::protobuf::Message& payload) {
            Push(playerId, payload);
        });
}

NotificationsService::~NotificationsService() = default;

void NotificationsService::Push(const Notification& notification) { Send("", notification); }

void NotificationsService::Push(const google::protobuf::Message& payload) { Push("", payload); }

void NotificationsService::Push(const std::string& playerId,
                                const google::protobuf::Message& payload) {
    const std::lock_guard lock(_lock);
    Notification notification;
    Pack(payload, notification);
    notification.set_id("push-" + std::to_string(++_lastId));
    notification.set_timestamp(_server.Now().UnixMilliseconds());
    Send(playerId, notification);
}

void NotificationsService::Send(const std::string& playerId, const Notification& notification) {
    const std::lock_guard lock(_lock);
    bool sent = false;
    for (const auto& stream : Streams()) {
        if (!playerId.empty() && stream->PlayerId() != playerId) continue;
        sent |= stream->Send(notification);
    }
    if (!sent) _waiting.emplace_back(playerId, notification);
}

bool NotificationsService::IsConnected(const std::string& playerId) const {
    const std::lock_guard lock(_lock);
    return std::ranges::any_of(_streams,
                               [&](const auto& stream) { return stream->PlayerId() == playerId; });
}

void NotificationsService::Close(grpc::StatusCode code) {
    for (const auto& stream : Streams()) stream->Close(code, "the stream is closed");
}

/// A copy: what is done to a stream may end it at once.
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
