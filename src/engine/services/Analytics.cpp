/*
 * Holds the shared analytics object, a `DesktopAnalytics` until `SetCurrent` replaces it, and the
 * bounded event list of the desktop.
 */
#include "engine/services/Analytics.h"

namespace engine {
namespace {

std::shared_ptr<Analytics>& Instance() {
    static std::shared_ptr<Analytics> instance = std::make_shared<DesktopAnalytics>();
    return instance;
}

}  // namespace

Analytics& Analytics::Current() { return *Instance(); }
void Analytics::SetCurrent(std::shared_ptr<Analytics> analytics) {
    Instance() = std::move(analytics);
}

void DesktopAnalytics::LogEvent(Event event) {
    _events.push_back(std::move(event));
    // The 201st event pushes out the oldest one.
    if (_events.size() > MaxEvents) _events.pop_front();
}

}  // namespace engine
