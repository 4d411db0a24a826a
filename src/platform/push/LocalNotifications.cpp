/*
 * Finds the category in an id, and thins out a schedule so that one template isn't shown again too
 * soon.
 */
#include "platform/push/LocalNotifications.h"

#include <algorithm>

namespace platform {

std::string_view CategoryFromNotificationId(std::string_view notificationId) {
    const size_t slash = notificationId.find('/');
    return slash == notificationId.npos ? "" : notificationId.substr(0, slash);
}

std::vector<LocalNotificationWithAsset> CollapseLocalNotifications(
    std::vector<LocalNotificationWithAsset> notifications, Logger& logger) {
    constexpr base::Ticks window = std::chrono::minutes(5);
    // The sort is stable, so of two notifications for the same asset and time, the first in the
    // input is kept.
    std::ranges::stable_sort(notifications, {}, [](const LocalNotificationWithAsset& item) {
        return item.LocalNotification.ScheduledTime;
    });
    std::vector<LocalNotificationWithAsset> result;
    std::map<std::string, base::UtcTime> accepted;
    for (LocalNotificationWithAsset& item : notifications) {
        const auto& [id, assetId, time, data] = item.LocalNotification;
        const auto [last, isFirst] = accepted.try_emplace(assetId, time);
        // The window starts at the last accepted notification, not at a dropped one. For one asset
        // at minutes 0, 3, 6 and 10, 3 is dropped, 6 is kept, and 10 is dropped because it is 4
        // after 6.
        if (!isFirst && time - last->second < window) {
            logger.Logf(LogLevel::Info,
                        "Collapsing local notification {0} for asset {1} scheduled at {2}; within "
                        "{3} of an already accepted notification",
                        id, assetId, time, window);
            continue;
        }
        last->second = time;
        result.push_back(std::move(item));
    }
    return result;
}

}  // namespace platform
