/*
 * Brings pushed notifications from two sources into one subject. KeepReading takes them from the
 * stream, filters them with IsNew, acknowledges those that have an id and calls InternalNotify.
 * InterceptIncoming takes them from reply headers and calls InternalNotify without that filter or
 * an acknowledgement. Holds and Read then pick out the payloads for each observer's type. OnLogin
 * hands the previous reading task to the new one, which waits for its end, so two never read at
 * once; OnLogout cancels the task and waits for it.
 */
#include "platform/notifications/NotificationsManager.h"

#include "base/Clock.h"
#include "base/Encoding.h"
#include "base/WorkerPool.h"
#include "platform/core/Root.h"
#include "platform/core/net/StreamConnection.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace platform {

using namespace std::chrono_literals;
using namespace zek::services::notifications::common::v1;

using Connection = StreamConnection<StreamRequest, Notification>;

// Takes its arguments by value because the caller drops the task: the shared pointer keeps the
// connection alive until the write has ended.
static base::Task<> Acknowledge(std::shared_ptr<Connection> connection, std::string id) {
    StreamRequest request;
    request.set_op(STREAM_OP_ACK);
    request.set_id(std::move(id));
    co_await connection->Write(std::move(request)).Ended();  // the reader receives the error
}

NotificationsManager::NotificationsManager(platform::Root& root)
    : Manager(root, "notifications"), _client{root.CallInvoker()} {}

bool NotificationsManager::Holds(const Notification& notification,
                                 const google::protobuf::Descriptor& type) {
    return Is(notification.payload(), type);
}

bool NotificationsManager::Read(const Notification& notification,
                                google::protobuf::Message& message) const {
    try {
        zek::assets::proto2any::common::Read(notification.payload(), message);
        return true;
    } catch (const base::FormatError& error) {
        Logger().Logf(LogLevel::Error, "Skipping malformed notification: {0}", error);
        return false;
    }
}

void NotificationsManager::InternalNotify(const Notification& notification) {
    try {
        // Subscribers run inside this call. An exception that got out would reach KeepReading,
        // which would treat it as a broken stream and reconnect.
        _subject.OnNext(notification);
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Error,
                      "Failed to send notification to subject, threw exception: {0}", error);
    }
}

void NotificationsManager::InterceptIncoming(const std::string&, const std::string&,
                                             const Metadata& headers) {
    for (const auto& [key, value] : headers) {
        if (key != "zek-notifications") continue;
        Notification notification;
        try {
            if (!notification.ParseFromString(base::FromBase64(value))) {
                throw base::FormatError("not a notification");
            }
        } catch (const base::FormatError& error) {
            Logger().Logf(LogLevel::Error, "Failed to decode notification: {0}", error);
            // One bad value must not keep the remaining headers from being delivered.
            continue;
        }
        if (notification.has_payload()) InternalNotify(notification);
    }
}

base::Task<> NotificationsManager::OnLogin() {
    _session.Cancel();
    _session = base::CancellationSource();
    _reading = KeepReading(std::move(_reading), _session.Token());
    co_return;
}

base::Task<> NotificationsManager::OnLogout() {
    _session.Cancel();
    if (_reading) co_await _reading.Ended();
}

base::Task<> NotificationsManager::KeepReading(base::Task<> previous,
                                               base::CancellationToken token) {
    const auto hold = Hold();
    co_await base::SwitchToWorker();
    if (previous) co_await previous.Ended();

    // Lives as long as the login, so ids are remembered across reconnections but not across
    // logins.
    std::unordered_set<std::string> handled;
    while (!token.IsCancelled()) {
        try {
            const auto connection = std::make_shared<Connection>(_client.Stream(), Logger());
            // After a logout, keep reading until the server has received all acknowledgements.
            // Otherwise it would send the handled notifications again after the next login.
            const auto onClosed = token.Register([connection] { (void)connection->Close(true); });
            while (const auto notification = co_await connection->Next()) {
                // Drains the stream without acknowledging, so what arrives after the logout can be
                // sent again after the next login.
                if (token.IsCancelled()) continue;
                // Only a received notification sets this back, not a stream that merely opens, nor
                // a new login.
                _errorCounter = 0;
                // The payload is checked first, so that the id of a notification without one isn't
                // recorded as handled.
                if (!notification->has_payload() || !IsNew(*notification, handled)) continue;
                if (!notification->id().empty()) {
                    (void)Acknowledge(connection, notification->id());
                }
                Logger().Logf(LogLevel::Info, "OnNext: {0} {1}", notification->id(),
                              notification->payload().type_url_any());
                InternalNotify(*notification);
            }
            Logger().Logf(LogLevel::Trace, "OnComplete");
        } catch (const std::exception& error) {
            if (token.IsCancelled()) break;
            Logger().Logf(LogLevel::Warn, "OnError: {0}", error);
        }
        if (token.IsCancelled()) break;
        Logger().Logf(LogLevel::Trace, "Reconnect: {0}", _errorCounter);
        // The counter rises before it is used, so the first delay is that of attempt 1. The token
        // lets a logout cut the delay short.
        co_await base::Delay(ReconnectDelay(++_errorCounter), token).Ended();
    }
}

bool NotificationsManager::IsNew(const Notification& notification,
                                 std::unordered_set<std::string>& handled) const {
    const auto* const login = Root().GetManagerOfType<INotificationTimeProvider>();
    const int64_t oldest = login ? login->MinNotificationID() : 0;
    // A timestamp below 1 counts as missing and passes. With a minimum of 100, 99 is skipped and
    // 100 passes.
    if (notification.timestamp() >= 1 && notification.timestamp() < oldest) {
        Logger().Logf(LogLevel::Info, "Skipping old notification with id {0}, min id is {1}",
                      notification.timestamp(), oldest);
        return false;
    }
    if (!notification.id().empty() && !handled.insert(notification.id()).second) {
        Logger().Logf(LogLevel::Info, "Skipping already handled notification with id {0}",
                      notification.id());
        return false;
    }
    return true;
}

base::Ticks ReconnectDelay(int attempt) {
    // Attempt 7 gives 20 * 128 = 2560 ms; attempt 8 gives 5120, which is cut to 5000. The inner
    // limit keeps the shift from overflowing for large attempts.
    return std::min<base::Ticks>(20ms * (1 << std::min(attempt, 8)), 5s);
}

}  // namespace platform
