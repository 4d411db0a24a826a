#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/AsyncSemaphore.h"
#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "engine/services/NotificationCenter.h"
#include "engine/services/PushMessaging.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/push/LocalNotifications.h"
#include "zek/assets/push_notifs/client/local_notifs.fwd.h"
#include "zek/assets/push_notifs/client/push_notifs.fwd.h"
#include "zek/services/push_notifs/game/v1/push_notifs.client.h"

namespace platform {

class ClientTelemetryManager;
class ClockManager;

/// A notification as the game sees it, whether the server sent it or the device scheduled it.
struct INotifiction {
    std::string Id;
    std::string Link;  ///< target within the game; may be empty
    std::string Title;
    std::string Body;
    std::string NotificationId;  ///< id of the template
};

namespace PushNotifications {

struct NotificationCategory {
    std::shared_ptr<const zek::assets::push_notifs::client::NotificationCategory> Asset;
    bool Muted = false;

    const std::string& Id() const;
};

}  // namespace PushNotifications

/// Manages the device's notifications: registers the device with the server, receives push
/// messages, and schedules local notifications. These are rescheduled after each login, when the
/// player leaves the app, and whenever a manager requests it. Main thread only.
class PushNotificationsManager : public Manager,
                                 public LoginCallbacks,
                                 public PostLoginCallbacks,
                                 public LocalNotificationCallbacks,
                                 public LocalNotificationMetadataProvider {
public:
    explicit PushNotificationsManager(platform::Root& root);
    ~PushNotificationsManager() override;
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnPostLogin() override;
    base::Task<> OnLogout() override;

    /// Publishes the notifications that arrive while the player is in the app.
    base::Observable<INotifiction> ForegroundNotifications() const { return _foreground; }

    /// Publishes the server's requests for the device's token. Answer them with `RegisterDevice`.
    base::Observable<std::string> DeviceRegistrationRequestObservable() const {
        return _deviceRegistration;
    }
    /// Sends the device's token to the server, immediately or after the next login.
    base::Task<> RegisterDevice(std::string token);
    /// Asks the player for permission to show notifications. Completes when the player has
    /// answered.
    base::Task<> RequestPermission();
    void OpenDeviceSettings() { engine::NotificationCenter::Current().OpenSettings(); }

    /// Publishes the notification that opened the app, until `ClearOpenNotification` is called.
    base::Observable<std::optional<INotifiction>> OpenNotificationObservable() const {
        return _openNotification;
    }
    std::optional<INotifiction> OpenNotification() const { return _openNotification.Value(); }
    void ClearOpenNotification() { _openNotification.OnNext(std::nullopt); }
    base::Task<> CheckOpenNotification();

    /// Publishes all categories, sorted by id. Publishes nothing until the server has reported
    /// which of them are muted, and fails if it can't.
    base::Observable<std::vector<PushNotifications::NotificationCategory>> NotificationCategories();
    /// Mutes these categories and unmutes all others.
    base::Task<> SetMutedCategories(std::vector<std::string> categoryIds);

    /// Replaces the device's schedule with all notifications that are due now or later.
    base::Task<> RescheduleLocalNotifications();

    base::Task<std::vector<PushNotifications::LocalNotification>> GetLocalNotifications() override;
    base::Task<> GetLocalNotificationMetadata(
        std::map<std::string, LocalNotificationMetadata>& triggers) override;

private:
    using Template = zek::assets::push_notifs::common::Notification;
    using Rule = zek::assets::push_notifs::client::LocalNotification;
    using Category = zek::assets::push_notifs::client::NotificationCategory;
    template <class T>
    using Values = typename TypedAssetBehaviorSubject<T>::Values;

    base::Task<> RegisterDeviceInternal(std::string token);

    void OnReceived(const engine::NotificationCenter::Notification& notification);
    void OnMessage(const engine::PushMessaging::Message& message);
    base::Task<std::optional<INotifiction>> GetOpenNotification();
    /// `action` is "received", "opened" or "scheduled".
    void SendEvent(std::string action, const INotifiction& notification, bool inForeground,
                   bool isRemote, const std::map<std::string, std::string>& data = {},
                   std::optional<base::UtcTime> scheduledAt = {});

    /// Returns the categories that the player has muted, or an empty list if the server doesn't
    /// report them.
    base::Task<std::vector<std::string>> GetMutedCategories();
    base::Task<> RequestMutedCategories();
    base::Task<> FetchMutedCategories();

    void OnAppBackgrounded();
    /// Lets a scheduling pass finish in the background and logs its error if it fails.
    void LogFailure(base::Task<> pass);
    base::Task<std::vector<LocalNotificationWithAsset>> CollectLocalNotifications();
    void ScheduleLocalNotifications(const std::vector<LocalNotificationWithAsset>& notifications);
    void Schedule(const LocalNotificationWithAsset& notification, base::UtcTime now);

    const zek::services::push_notifs::game::v1::PushNotificationsServiceClient _client;
    ClientTelemetryManager* _telemetry = nullptr;
    ClockManager* _clock = nullptr;

    bool _loggedIn = false;
    int _logouts = 0;  ///< used to drop replies that arrive after a logout
    base::UtcTime _loginTime;

    std::string _deviceToken;
    std::string _settledToken;  ///< the server has this token, or will get it with the next login
    std::string _deviceTokenRequestSource;
    const base::Subject<std::string> _deviceRegistration;

    const base::Subject<INotifiction> _foreground;
    const base::BehaviorSubject<std::optional<INotifiction>> _openNotification;
    std::optional<INotifiction> _openedMessage;
    std::string _lastOpenedId;

    std::optional<TypedAssetBehaviorSubject<Template>> _templateAssets;
    std::optional<TypedAssetBehaviorSubject<Rule>> _ruleAssets;
    std::optional<TypedAssetBehaviorSubject<Category>> _categoryAssets;
    const base::ReplaySubject<Values<Template>> _templates;
    const base::ReplaySubject<Values<Rule>> _rules;

    /// Nullopt until the server has reported them.
    const base::BehaviorSubject<std::optional<std::vector<std::string>>> _mutedCategoryIds;
    const base::Subject<std::exception_ptr> _mutedCategoryFailures;
    base::Task<> _mutedCategoryFetch = base::Task<>::FromResult();

    base::AsyncSemaphore _onePass;
    std::set<std::string> _reported;  ///< ids whose scheduling has been reported

    base::Subscription _messages;
    base::DisposableCollection _subs;
};

}  // namespace platform
