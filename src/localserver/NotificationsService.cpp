#include "localserver/NotificationsService.h"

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
            std::vector<Notification> waiting;
            {
                const std::lock_guard lock(_lock);
                _streams.push_back(stream);
                waiting.swap(_waiting);
            }
            for (const Notification& notification : waiting) stream->Send(notification);
        });
}

NotificationsService::~NotificationsService() = default;

void NotificationsService::Push(const Notification& notification) {
    bool sent = false;
    for (const auto& stream : Streams()) sent |= stream->Send(notification);
    if (sent) return;
    const std::lock_guard lock(_lock);
    _waiting.push_back(notification);
}

void NotificationsService::Push(const google::protobuf::Message& payload) {
    Notification notification;
    Pack(payload, notification);
    {
        const std::lock_guard lock(_lock);
        notification.set_id("push-" + std::to_string(++_lastId));
    }
    notification.set_timestamp(_server.Now().UnixMilliseconds());
    Push(notification);
}

void NotificationsService::Close(grpc::StatusCode code) {
    for (const auto& stream : Streams()) stream->Close(code, "the stream is closed");
}

/// A copy: what is done to a stream may end it at once, and that takes the lock.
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
