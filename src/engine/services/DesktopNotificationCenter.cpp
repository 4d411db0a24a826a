#include "engine/services/DesktopNotificationCenter.h"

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
    _scheduled.emplace(
        id, Scheduled{std::move(notification), category.empty() ? _channel : category, delay,
                      base::Timer(delay).Subscribe([this, id] { Deliver(id); })});
    return id;
}

void DesktopNotificationCenter::Deliver(int id) {
    const auto due = _scheduled.extract(id);
    const Notification notification = due.mapped().Notification;
    Log::Information("Notification: " + notification.Title + ": " + notification.Text);
    _badge = notification.Badge;
    _delivered[id] = notification;
    if (Device::Current().HasFocus.Value()) _received.OnNext(notification);
}

void DesktopNotificationCenter::Open(int id) {
    const auto shown = _delivered.extract(id);
    if (shown) _opened = shown.mapped();
}

void DesktopNotificationCenter::OpenSettings() {
    Log::Information("This device has no settings for notifications.");
}

}  // namespace engine
