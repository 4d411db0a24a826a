#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"

namespace engine {

/// Notifications that the device shows on behalf of the app, even while the app isn't running. Main
/// thread only.
class NotificationCenter {
public:
    struct Channel {
        std::string Id, Name, Description;
    };

    struct Notification {
        std::optional<int> Id;  ///< assigned by the device
        std::string Title, Text;
        std::string Data;  ///< custom data that is returned with the notification
        int Badge = 0;     ///< the number on the app's icon
        bool ShowInForeground = false;
    };

    virtual ~NotificationCenter() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`.
    static NotificationCenter& Current();
    static void SetCurrent(std::shared_ptr<NotificationCenter> center);

    /// Has to be called first. Notifications without a category go to `channel`.
    virtual void Initialize(const Channel& channel) = 0;

    /// Shows the notification once, after `delay`. Returns its id.
    virtual int Schedule(Notification notification, const std::string& category,
                         base::Ticks delay) = 0;
    virtual void CancelScheduled() = 0;
    /// Removes the notifications that are being shown.
    virtual void CancelDelivered() = 0;
    virtual void ClearBadge() = 0;

    /// Sent for notifications that fall due while the player is in the app.
    virtual base::Observable<Notification> ReceivedInForeground() const = 0;
    /// Returns the last notification that the player has tapped, if any.
    virtual base::Task<std::optional<Notification>> GetLastOpened() = 0;

    /// Asks the player for permission, unless that has been done before, and returns the answer.
    virtual base::Task<bool> RequestPermission() = 0;
    virtual void OpenSettings() = 0;
};

}  // namespace engine
