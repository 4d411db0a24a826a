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

/// A notification that the device itself is to show.
struct LocalNotification {
    std::string ID;       ///< of the rule that it comes from
    std::string AssetID;  ///< of the template to show
    base::UtcTime ScheduledTime;
    std::map<std::string, std::string> Data;
};

}  // namespace PushNotifications

/// When something has happened, or will, that notifications follow.
struct LocalNotificationMetadata {
    base::UtcTime TriggerTime;
    std::map<std::string, std::string> Data;
};

struct LocalNotificationWithAsset {
    PushNotifications::LocalNotification LocalNotification;
    std::shared_ptr<const zek::assets::push_notifs::common::Notification> Asset;
};

// Managers that are these have a say whenever notifications are scheduled.

class LocalNotificationCallbacks {
public:
    virtual ~LocalNotificationCallbacks() = default;
    virtual base::Task<std::vector<PushNotifications::LocalNotification>>
    GetLocalNotifications() = 0;
};

class LocalNotificationMetadataProvider {
public:
    virtual ~LocalNotificationMetadataProvider() = default;
    /// Sets the triggers that it knows of, by their ids. The map lives until the task has ended.
    virtual base::Task<> GetLocalNotificationMetadata(
        std::map<std::string, LocalNotificationMetadata>& triggers) = 0;
};

/// What the player mutes it by: the part of a template's id before the first "/", or nothing.
std::string_view CategoryFromNotificationId(std::string_view notificationId);

/// Those that are left in the order of their times when each template comes up once in five minutes
/// at most.
std::vector<LocalNotificationWithAsset> CollapseLocalNotifications(
    std::vector<LocalNotificationWithAsset> notifications, Logger& logger);

}  // namespace platform
