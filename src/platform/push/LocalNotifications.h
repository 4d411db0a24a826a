#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Task.h"
#include "base/UtcTime.h"
#include "platform/core/Logger.h"
#include "zek/assets/push_notifs/common/notification.fwd.h"

namespace platform {

namespace PushNotifications {

/// A notification that is scheduled and shown by the device itself.
struct LocalNotification {
    std::string ID;       ///< id of the rule that created it
    std::string AssetID;  ///< id of the template to show
    base::UtcTime ScheduledTime;
    std::map<std::string, std::string> Data;
};

}  // namespace PushNotifications

/// An event, in the past or in the future, that triggers notifications.
struct LocalNotificationMetadata {
    base::UtcTime TriggerTime;
    std::map<std::string, std::string> Data;
};

struct LocalNotificationWithAsset {
    PushNotifications::LocalNotification LocalNotification;
    std::shared_ptr<const zek::assets::push_notifs::common::Notification> Asset;
};

// Interfaces of managers that contribute whenever notifications are scheduled.

class LocalNotificationCallbacks {
public:
    virtual ~LocalNotificationCallbacks() = default;
    virtual base::Task<std::vector<PushNotifications::LocalNotification>>
    GetLocalNotifications() = 0;
};

class LocalNotificationMetadataProvider {
public:
    virtual ~LocalNotificationMetadataProvider() = default;
    /// Adds the triggers that this manager knows, by id. The map stays valid until the task has
    /// completed.
    virtual base::Task<> GetLocalNotificationMetadata(
        std::map<std::string, LocalNotificationMetadata>& triggers) = 0;
};

/// Returns the category by which the player can mute a notification: the part of the template's id
/// before the first "/", or an empty string.
std::string_view CategoryFromNotificationId(std::string_view notificationId);

/// Sorts the notifications by time and drops those that would show the same template twice within
/// five minutes.
std::vector<LocalNotificationWithAsset> CollapseLocalNotifications(
    std::vector<LocalNotificationWithAsset> notifications, Logger& logger);

}  // namespace platform
