#pragma once

#include <map>

#include "engine/services/NotificationCenter.h"

namespace engine {

/// The desktop's implementation: keeps the schedule while the program runs, and writes due
/// notifications to the log.
class DesktopNotificationCenter : public NotificationCenter {
public:
    struct Scheduled {
        engine::NotificationCenter::Notification Notification;
        std::string Category;  ///< the channel's id if none was given
        base::Ticks Delay;
        base::Subscription Timer;
    };

    void Initialize(const Channel& channel) override { _channel = channel.Id; }
    int Schedule(Notification notification, const std::string& category,
                 base::Ticks delay) override;
    void CancelScheduled() override { _scheduled.clear(); }
    void CancelDelivered() override { _delivered.clear(); }
    void ClearBadge() override { _badge = 0; }
    base::Observable<Notification> ReceivedInForeground() const override { return _received; }
    base::Task<std::optional<Notification>> GetLastOpened() override { co_return _opened; }
    base::Task<bool> RequestPermission() override { co_return true; }
    void OpenSettings() override;

    // For developer tools and tests, which can also act in the player's place.
    const std::map<int, Scheduled>& Schedule() const { return _scheduled; }
    const std::map<int, Notification>& Delivered() const { return _delivered; }
    int Badge() const { return _badge; }
    /// Simulates a tap on a notification that is being shown.
    void Open(int id);

private:
    void Deliver(int id, base::Ticks due);

    std::string _channel;
    int _lastId = 0;
    int _badge = 0;
    std::map<int, Scheduled> _scheduled;
    std::map<int, Notification> _delivered;
    std::optional<Notification> _opened;
    const base::Subject<Notification> _received;
};

}  // namespace engine
