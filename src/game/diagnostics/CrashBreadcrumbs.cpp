/*
 * Turns screen changes and named game events into analytics events. `TrackScreens` waits for the
 * screen manager and subscribes `OnScreenState`, which picks the changes worth logging. Text
 * values that vary are cut by `Truncate` before they reach the analytics service.
 */
#include "game/diagnostics/CrashBreadcrumbs.h"

#include "base/MainThread.h"
#include "engine/device/Memory.h"
#include "engine/services/Analytics.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game::CrashBreadcrumbs {
namespace {

void LogScreenView(const std::string& screenId, const char* screenClass) {
    engine::Analytics::Event event{
        "screen_view", {{"screen_name", Truncate(screenId)}, {"screen_class", screenClass}}};
    // The memory values are left out if the reading fails. The shift by 20 turns bytes into whole
    // mebibytes, rounded down: 1,572,864 bytes become 1.
    if (const auto memory = engine::MemoryUse::Read()) {
        event.Parameters.emplace_back("used_memory_mb", memory->Used >> 20);
        event.Parameters.emplace_back("system_memory_mb", memory->System >> 20);
    }
    engine::Analytics::Current().LogEvent(std::move(event));
}

void OnScreenState(const ui::ScreenStateInfo& info) {
    using enum ui::ScreenEventType;
    if (info.ScreenId == "ProcessingModal") return;
    if (info.EventType == Overlay) {
        if (info.TransitionDirection == ui::ScreenDirection::Backward) {
            LogEvent(OverlayClosed, {{"screen_name", info.ScreenId}});
        } else {
            LogScreenView(info.ScreenId, "Overlay");
        }
    } else if (info.EventType == Screen && info.ScreenState == ui::ScreenStates::TransitionIn) {
        LogScreenView(info.ScreenId, "Screen");
    }
}

base::Task<> FollowScreens() {
    // Static, because the subscription has to outlive this coroutine, which ends right after
    // subscribing.
    static base::Subscription screens;
    co_await base::WaitUntil([] { return ui::ScreenManager::Instance() != nullptr; });
    screens = ui::ScreenManager::Instance()->ScreenState().Subscribe(OnScreenState);
}

}  // namespace

void TrackScreens() { base::FireAndForget(FollowScreens()); }

// Only the values are shortened. The name and the keys are passed on as they are, so callers must
// keep them short.
void LogEvent(const std::string& name,
              const std::vector<std::pair<std::string, std::string>>& parameters) {
    engine::Analytics::Event event{name, {}};
    for (const auto& [key, value] : parameters) event.Parameters.emplace_back(key, Truncate(value));
    engine::Analytics::Current().LogEvent(std::move(event));
}

std::string Truncate(const std::string& value) {
    size_t units = 0;
    for (size_t i = 0; i < value.size(); ++i) {
        const auto byte = static_cast<unsigned char>(value[i]);
        // Bytes of the form 10xxxxxx continue a character that has already been counted.
        if ((byte & 0xC0) == 0x80) continue;
        // A lead byte from 0xF0 starts a four-byte character, which takes a surrogate pair in
        // UTF-16.
        units += byte >= 0xF0 ? 2 : 1;
        // `i` is at a lead byte here, so the cut falls between characters. After 99 letters, an
        // emoji would raise the count to 101 and is dropped whole.
        if (units > MaxValueLength) return value.substr(0, i);
    }
    return value;
}

}  // namespace game::CrashBreadcrumbs
