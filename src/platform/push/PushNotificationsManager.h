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

/// A notification as the game sees it, whether it was sent or scheduled here.
struct INotifiction {
    std::string Id;
    std::string Link;  ///< within the game; may be empty
    std::string Title;
    std::string Body;
    std::string NotificationId;  ///< of the template
};

namespace PushNotifications {

struct NotificationCategory {
    std::shared_ptr<const zek::assets::push_notifs::client::NotificationCategory> Asset;
    bool Muted = false;

    const std::string& Id() const;
};

}  // namespace PushNotifications

/// The device's notifications: tells the server how to reach the device, takes what the server
/// sends, and schedules what the device shows by itself, anew after each login, when the player
/// leaves the app and whenever a manager asks for it. Main thread.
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

    /// What arrives while the player is in the app.
    base::Observable<INotifiction> ForegroundNotifications() const { return _foreground; }

    /// The server asks for the device's token; `RegisterDevice` is the answer.
    base::Observable<std::string> DeviceRegistrationRequestObservable() const {
        return _deviceRegistration;
    }
    /// Tells the server, at once or after the next login.
    base::Task<> RegisterDevice(std::string token);
    /// Asks the player for the permission to show notifications; ends with the answer.
    base::Task<> RequestPermission();
    void OpenDeviceSettings() { engine::NotificationCenter::Current().OpenSettings(); }

    /// The notification by which the player came into the app, until `ClearOpenNotification`.
    base::Observable<std::optional<INotifiction>> OpenNotificationObservable() const {
        return _openNotification;
    }
    std::optional<INotifiction> OpenNotification() const { return _openNotification.Value(); }
    void ClearOpenNotification() { _openNotification.OnNext(std::nullopt); }
    base::Task<> CheckOpenNotification();

    /// All categories in the order of their ids. Nothing before the server has told which are
    /// muted, and an error if it can't tell.
    base::Observable<std::vector<PushNotifications::NotificationCategory>> NotificationCategories();
    /// Mutes these and no others.
    base::Task<> SetMutedCategories(std::vector<std::string> categoryIds);

    /// Puts everything that is due now or later in the place of the device's schedule.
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

    /// The categories that the player has muted; empty if the server doesn't tell.
    base::Task<std::vector<std::string>> GetMutedCategories();
    base::Task<> RequestMutedCategories();
    base::Task<> FetchMutedCategories();

    void OnAppBackgrounded();
    /// Logs the failure of a pass for which nobody waits.
    void LogFailure(base::Task<> pass);
    base::Task<std::vector<LocalNotificationWithAsset>> CollectLocalNotifications();
    void ScheduleLocalNotifications(const std::vector<LocalNotificationWithAsset>& notifications);
    void Schedule(const LocalNotificationWithAsset& notification, base::UtcTime now);

    const zek::services::push_notifs::game::v1::PushNotificationsServiceClient _client;
    ClientTelemetryManager* _telemetry = nullptr;
    ClockManager* _clock = nullptr;

    bool _loggedIn = false;
    int _logouts = 0;  ///< a reply that comes after a logout is dropped
    base::UtcTime _loginTime;

    std::string _deviceToken;
    std::string _settledToken;  ///< the server has it, or will with the next login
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

    /// None until the server has told.
    const base::BehaviorSubject<std::optional<std::vector<std::string>>> _mutedCategoryIds;
    const base::Subject<std::exception_ptr> _mutedCategoryFailures;
    base::Task<> _mutedCategoryFetch = base::Task<>::FromResult();

    base::AsyncSemaphore _onePass;
    std::set<std::string> _reported;  ///< as scheduled

    base::Subscription _messages;
    base::DisposableCollection _subs;
};

}  // namespace platform
