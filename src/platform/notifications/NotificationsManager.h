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

/// What the server pushes to the player, from the stream that stands from login to logout and from
/// the headers of ordinary replies. Other managers take the messages that concern them with
/// `ObserveNotification`.
class NotificationsManager : public Manager,
                             public LoginCallbacks,
                             public IIncomingCallInterceptor {
public:
    using Notification = zek::services::notifications::common::v1::Notification;

    explicit NotificationsManager(platform::Root& root);

    /// Every pushed T from now on, over all logins. It is published on workers, and the stream's
    /// and the headers' pushes may come at once.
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

    /// Publishes what has come to another manager on a stream of its own. Any thread.
    void InternalNotify(const Notification& notification);

    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    base::Task<> Shut() override { return OnLogout(); }
    void InterceptIncoming(const std::string& service, const std::string& method,
                           const Metadata& headers) override;

private:
    using Client = zek::services::notifications::common::v1::NotificationsServiceClient;

    static bool Holds(const Notification& notification, const google::protobuf::Descriptor& type);
    /// False, and a line in the log, for a malformed payload.
    bool Read(const Notification& notification, google::protobuf::Message& message) const;

    /// Reads one stream after the other until the token is cancelled.
    base::Task<> KeepReading(base::Task<> previous, base::CancellationToken token);
    bool IsNew(const Notification& notification, std::unordered_set<std::string>& handled) const;

    const Client _client;
    const base::Subject<Notification> _subject;

    base::CancellationSource _session;
    base::Task<> _reading;
    int _errorCounter = 0;  // belongs to the reading task, of which there is one at a time
};

/// How long to wait before the stream is opened for the `attempt`th time in a row, from 1 on.
base::Ticks ReconnectDelay(int attempt);

}  // namespace platform
