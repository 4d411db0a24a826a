#pragma once

#include <map>

#include "engine/services/NotificationCenter.h"

namespace engine {

/// Stands in for a phone's on a desktop: keeps the schedule for as long as the program runs, and
/// shows what falls due as a line in the log.
class DesktopNotificationCenter : public NotificationCenter {
public:
    struct Scheduled {
        engine::NotificationCenter::Notification Notification;
        std::string Category;  ///< the channel's id for those without one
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

    // What a developer and a test see of it, and do in the player's place.
    const std::map<int, Scheduled>& Schedule() const { return _scheduled; }
    const std::map<int, Notification>& Delivered() const { return _delivered; }
    int Badge() const { return _badge; }
    /// Taps a notification that is shown.
    void Open(int id);

private:
    void Deliver(int id);

    std::string _channel;
    int _lastId = 0;
    int _badge = 0;
    std::map<int, Scheduled> _scheduled;
    std::map<int, Notification> _delivered;
    std::optional<Notification> _opened;
    const base::Subject<Notification> _received;
};

}  // namespace engine
