/*
 * Keeps notifications in two maps, from `Schedule` through a timer to `Deliver`, and from there to
 * `Open`, which simulates the tap. The id stays the same along this path. A notification is
 * announced to subscribers only if the player is likely to be looking at the game.
 */
#include "engine/services/DesktopNotificationCenter.h"

#include "base/Clock.h"
#include "base/Operators.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

std::shared_ptr<NotificationCenter>& Instance() {
    static std::shared_ptr<NotificationCenter> instance =
        std::make_shared<DesktopNotificationCenter>();
    return instance;
}

}  // namespace

NotificationCenter& NotificationCenter::Current() { return *Instance(); }
void NotificationCenter::SetCurrent(std::shared_ptr<NotificationCenter> center) {
    Instance() = std::move(center);
}

int DesktopNotificationCenter::Schedule(Notification notification, const std::string& category,
                                        base::Ticks delay) {
    const int id = ++_lastId;
    notification.Id = id;
    const base::Ticks due = base::Clock::UptimeWithSleep() + delay;
    // The entry holds its timer's subscription. `due` is passed along so that `Deliver` can tell
    // how late it runs.
    _scheduled.emplace(
        id, Scheduled{std::move(notification), category.empty() ? _channel : category, delay,
                      base::Timer(delay).Subscribe([this, id, due] { Deliver(id, due); })});
    return id;
}

void DesktopNotificationCenter::Deliver(int id, base::Ticks due) {
    // Copied, because the extracted entry is destroyed at the end of this statement. The id must
    // still be scheduled.
    const Notification notification = _scheduled.extract(id).mapped().Notification;
    Log::Information("Notification: " + notification.Title + ": " + notification.Text);
    _badge = notification.Badge;
    _delivered[id] = notification;
    // The game isn't in the foreground while the device sleeps. Afterwards, the notification may be
    // outdated.
    const bool hasSlept = base::Clock::UptimeWithSleep() - due > std::chrono::minutes(1);
    // Sent last, so subscribers find the badge and the delivered map up to date. A notification
    // that is 5 minutes late after sleep is only kept as delivered.
    if (Device::Current().HasFocus.Value() && !hasSlept) _received.OnNext(notification);
}

void DesktopNotificationCenter::Open(int id) {
    // An id that isn't shown, or was opened before, leaves the last opened notification as it is.
    const auto shown = _delivered.extract(id);
    if (shown) _opened = shown.mapped();
}

void DesktopNotificationCenter::OpenSettings() {
    Log::Information("This device has no settings for notifications.");
}

}  // namespace engine
