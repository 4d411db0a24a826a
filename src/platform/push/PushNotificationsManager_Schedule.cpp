#include <unordered_set>

#include "base/Json.h"
#include "base/Operators.h"
#include "platform/assets/Presentables.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "platform/push/PushNotificationsManager.h"
#include "zek/assets/presentables/common/presentables.pb.h"
#include "zek/assets/push_notifs/client/local_notifs.pb.h"
#include "zek/assets/push_notifs/common/notification.pb.h"

namespace platform {

using PushNotifications::LocalNotification;
using namespace zek::assets::push_notifs::common;

void PushNotificationsManager::OnAppBackgrounded() {
    if (_loggedIn) LogFailure(RescheduleLocalNotifications());
}

void PushNotificationsManager::LogFailure(base::Task<> pass) {
    base::FireAndForget(std::move(pass), [hold = Hold(), this](const std::exception_ptr& error) {
        Logger().Logf(LogLevel::Warn, "Failed to reschedule local notifications on background: {0}",
                      error);
    });
}

base::Task<> PushNotificationsManager::RescheduleLocalNotifications() {
    const auto hold = Hold();
    const auto permit = co_await _onePass.Acquire();
    ScheduleLocalNotifications(
        CollapseLocalNotifications(co_await CollectLocalNotifications(), Logger()));
    Logger().Logf(LogLevel::Info, "Rescheduled local notifications");
}

base::Task<std::vector<LocalNotificationWithAsset>>
PushNotificationsManager::CollectLocalNotifications() {
    std::vector<LocalNotification> notifications;
    for (auto* const manager : Root().GetManagersOfType<LocalNotificationCallbacks>()) {
        std::ranges::move(co_await manager->GetLocalNotifications(),
                          std::back_inserter(notifications));
    }
    const auto templates = co_await base::FirstAsync(_templates);
    const auto mutedIds = co_await GetMutedCategories();
    const std::unordered_set<std::string_view> muted(mutedIds.begin(), mutedIds.end());

    std::vector<LocalNotificationWithAsset> result;
    for (LocalNotification& notification : notifications) {
        const auto asset = std::ranges::find(templates, notification.AssetID,
                                             [](const auto& candidate) { return candidate->id(); });
        if (asset == templates.end()) {
            Logger().Logf(LogLevel::Warn, "Failed to find asset {0} for notification {1}",
                          notification.AssetID, notification.ID);
            continue;
        }
        const std::string_view category = CategoryFromNotificationId(notification.AssetID);
        if (muted.contains(category)) {
            Logger().Logf(LogLevel::Info, "Skipping local notification {0}: category {1} is muted",
                          notification.ID, category);
            continue;
        }
        result.push_back({std::move(notification), *asset});
    }
    co_return result;
}

base::Task<std::vector<LocalNotification>> PushNotificationsManager::GetLocalNotifications() {
    const auto hold = Hold();
    const auto rules = co_await base::FirstAsync(_rules);
    std::map<std::string, LocalNotificationMetadata> triggers;
    for (auto* const manager : Root().GetManagersOfType<LocalNotificationMetadataProvider>()) {
        co_await manager->GetLocalNotificationMetadata(triggers);
    }

    std::vector<LocalNotification> notifications;
    for (const auto& rule : rules) {
        const auto trigger = triggers.find(rule->trigger_id());
        if (trigger == triggers.end()) {
            Logger().Logf(LogLevel::Info,
                          "No trigger time found for trigger {0} for notification {1}, skipping",
                          rule->trigger_id(), rule->id());
            continue;
        }
        notifications.push_back(
            {.ID = rule->id(),
             .AssetID = rule->notification_id(),
             .ScheduledTime = trigger->second.TriggerTime + base::ToTicks(rule->delay()),
             .Data = trigger->second.Data});
    }
    co_return notifications;
}

base::Task<> PushNotificationsManager::GetLocalNotificationMetadata(
    std::map<std::string, LocalNotificationMetadata>& triggers) {
    triggers["login"] = {.TriggerTime = _loginTime};
    if (const auto* const login = Root().GetManagerOfType<LoginManager>()) {
        triggers["install"] = {.TriggerTime = login->InstalledAt()};
    }
    triggers["last_activity"] = {.TriggerTime = _clock->ServerNow()};
    co_return;
}

void PushNotificationsManager::ScheduleLocalNotifications(
    const std::vector<LocalNotificationWithAsset>& notifications) {
    auto& center = engine::NotificationCenter::Current();
    center.CancelScheduled();
    center.CancelDelivered();
    center.ClearBadge();

    Logger().Logf(LogLevel::Info, "Scheduling {0} notifications", notifications.size());
    const base::UtcTime now = _clock->ServerNow();
    for (const LocalNotificationWithAsset& notification : notifications) {
        const std::string& id = notification.LocalNotification.ID;
        if (notification.LocalNotification.ScheduledTime < now) {
            Logger().Logf(LogLevel::Info, "Skipping notification {0} because it is in the past",
                          id);
            continue;
        }
        try {
            Schedule(notification, now);
        } catch (const std::exception& error) {
            Logger().Logf(LogLevel::Error, "Failed to schedule notification {0}: {1}", id, error);
        }
    }
}

void PushNotificationsManager::Schedule(const LocalNotificationWithAsset& notification,
                                        base::UtcTime now) {
    const auto& [local, asset] = notification;
    const NotificationBasePresentable& text = asset->base();
    if (!text.has_title() || !text.has_body()) throw base::ArgumentError("no title or no body");

    using zek::assets::presentables::common::TryGetPresentable;
    const auto badge = TryGetPresentable<NotificationBadgePresentable>(asset->presentables());
    const auto link = TryGetPresentable<NotificationLinkPresentable>(asset->presentables());
    const std::string id = local.ID + "_" + std::to_string(local.ScheduledTime.UnixSeconds());
    const base::Json data = {{"Link", link ? link->link() : ""}, {"ID", id}, {"NID", asset->id()}};

    const base::Ticks delay = local.ScheduledTime - now;
    const int result = engine::NotificationCenter::Current().Schedule(
        {.Title = text.title().translated(),
         .Text = text.body().translated(),
         .Data = base::WriteJson(data),
         .Badge = badge ? badge->badge() : 0,
         .ShowInForeground = text.show_in_foreground()},
        text.category(), delay);
    if (_reported.insert(id).second) {
        SendEvent("scheduled", {.Id = id, .NotificationId = local.ID}, false, false, {},
                  local.ScheduledTime);
    }
    Logger().Logf(LogLevel::Info, "Scheduled notification {0} for {1} in {2}: res {3}", id,
                  local.ScheduledTime, delay, result);
}

}  // namespace platform
