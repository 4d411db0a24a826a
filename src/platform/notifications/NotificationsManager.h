#pragma once

#include <optional>
#include <string>
#include <unordered_set>

#include "base/Cancellation.h"
#include "base/Observable.h"
#include "platform/core/Manager.h"
#include "platform/core/net/Interceptors.h"
#include "zek/services/notifications/common/v1/notifications.client.h"

namespace platform {

/// Receives what the server pushes to the player, both from a stream that is open from login to
/// logout and from the headers of ordinary replies. Other managers subscribe to their messages with
/// `ObserveNotification`.
class NotificationsManager : public Manager,
                             public LoginCallbacks,
                             public IIncomingCallInterceptor {
public:
    using Notification = zek::services::notifications::common::v1::Notification;

    explicit NotificationsManager(platform::Root& root);

    /// Publishes every pushed T from now on, across all logins. Publishes on worker threads, and
    /// messages from the stream and from headers may arrive concurrently.
    template <class T>
    base::Observable<T> ObserveNotification() const {
        return _subject.SelectNotNull([this](const Notification& notification) {
            std::optional<T> message;
            if (Holds(notification, *T::descriptor()) && !Read(notification, message.emplace())) {
                message.reset();
            }
            return message;
        });
    }

    /// Publishes a notification that another manager has received on a stream of its own.
    /// Thread-safe.
    void InternalNotify(const Notification& notification);

    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    base::Task<> Shut() override { return OnLogout(); }
    void InterceptIncoming(const std::string& service, const std::string& method,
                           const Metadata& headers) override;

private:
    using Client = zek::services::notifications::common::v1::NotificationsServiceClient;

    static bool Holds(const Notification& notification, const google::protobuf::Descriptor& type);
    /// Parses the payload. If it is malformed, logs that and returns false.
    bool Read(const Notification& notification, google::protobuf::Message& message) const;

    /// Reads the stream and opens it again whenever it ends, until the token is cancelled.
    base::Task<> KeepReading(base::Task<> previous, base::CancellationToken token);
    bool IsNew(const Notification& notification, std::unordered_set<std::string>& handled) const;

    const Client _client;
    const base::Subject<Notification> _subject;

    base::CancellationSource _session;
    base::Task<> _reading;
    int _errorCounter = 0;  // used only by the reading task, of which there is one at a time
};

/// Returns how long to wait before the `attempt`th consecutive attempt to open the stream, counted
/// from 1.
base::Ticks ReconnectDelay(int attempt);

}  // namespace platform
