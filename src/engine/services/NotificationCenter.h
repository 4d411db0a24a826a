#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"

namespace engine {

/// What the device shows the player on behalf of the app, even while it doesn't run. Main thread.
class NotificationCenter {
public:
    struct Channel {
        std::string Id, Name, Description;
    };

    struct Notification {
        std::optional<int> Id;  ///< given by the device
        std::string Title, Text;
        std::string Data;  ///< the app's own; comes back with the notification
        int Badge = 0;     ///< the number on the app's icon
        bool ShowInForeground = false;
    };

    virtual ~NotificationCenter() = default;

    /// The device's own, or what `SetCurrent` has put in its place.
    static NotificationCenter& Current();
    static void SetCurrent(std::shared_ptr<NotificationCenter> center);

    /// Comes first. Notifications without a category go to `channel`.
    virtual void Initialize(const Channel& channel) = 0;

    /// Shows the notification once, after `delay`. Returns its id.
    virtual int Schedule(Notification notification, const std::string& category,
                         base::Ticks delay) = 0;
    virtual void CancelScheduled() = 0;
    /// Takes back what is shown.
    virtual void CancelDelivered() = 0;
    virtual void ClearBadge() = 0;

    /// What falls due while the player is in the app.
    virtual base::Observable<Notification> ReceivedInForeground() const = 0;
    /// The last one that the player has tapped, or none.
    virtual base::Task<std::optional<Notification>> GetLastOpened() = 0;

    /// Asks the player, unless that has been done before; tells the answer.
    virtual base::Task<bool> RequestPermission() = 0;
    virtual void OpenSettings() = 0;
};

}  // namespace engine
