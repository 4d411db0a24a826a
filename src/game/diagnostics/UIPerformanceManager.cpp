/*
 * Follows the state of the screens and turns each stay on a screen into a record of its duration,
 * memory and optional performance statistics. Showing the home screen starts the tracking. From
 * then on `BeginVisit` opens a visit when a screen comes in, and `RecordVisit` closes it when the
 * screen goes out. The next return to the home screen sends the collected visits as one event and
 * starts a new trail. Only one visit is open at a time, so a screen must go out before the next
 * one comes in for the figures to match.
 */
#include "game/diagnostics/UIPerformanceManager.h"

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/device/Memory.h"
#include "game/client/ZEK.h"
#include "platform/core/Root.h"
#include "platform/core/net/ProtobufUtils.h"
#include "platform/services/ClientTelemetryManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "zek/telemetry/telemetry/client/v1/ui_performance.pb.h"

namespace game {
namespace {

engine::Ref<UIPerformanceManager> instance;

// Divides by 1048576, the bytes of one MiB, and groups the thousands: 1610612736 bytes become
// "1,536.0 MiB".
std::string FormatMemoryUsage(int64_t bytes) {
    return base::CompositeFormat("{0:##,0.0} MiB", static_cast<double>(bytes) / 1048576);
}

// Adds only the plus sign, as a negative number brings its own minus: 1572864 gives "+1.5 MiB" and
// -1572864 gives "-1.5 MiB". Zero counts as positive.
std::string FormatMemoryDelta(int64_t bytes) {
    return (bytes >= 0 ? "+" : "") + FormatMemoryUsage(bytes);
}

// Throws instead of returning 0, which would look like a real measurement. The handler in
// `OnStart` catches the error, so a failed reading costs the visit but not the subscription.
int64_t MustGetCurrentMemoryUsage() {
    const auto memory = engine::MemoryUse::Read();
    if (!memory) throw base::InvalidOperationError("The system doesn't report its memory usage");
    return memory->Used;
}

}  // namespace

// The cast to milliseconds cuts off finer digits, which keeps the text short. A visit without
// statistics shows 0.0 FPS.
std::string UIPerformanceManager::ScreenPerfData::ToString() const {
    return base::CompositeFormat(
        "\"{0}\" ({1}; {2}; {3:0.0} FPS)", ScreenId,
        base::Ticks(std::chrono::duration_cast<std::chrono::milliseconds>(TimeShown)),
        FormatMemoryDelta(EndMemoryUsed - StartMemoryUsed), PerfStats ? PerfStats->FpsAvg : 0);
}

void UIPerformanceManager::OnCreate() {
    // The first instance wins. A later one removes its whole node, not just this component.
    if (instance) return engine::Destroy(SceneNode());
    instance = this;
}

void UIPerformanceManager::OnStart() {
    auto* const screens = ui::ScreenManager::Instance();
    // Without a screen manager at this point nothing is subscribed, and no visit is ever recorded.
    if (!screens) return;
    _subs.Add(screens->ScreenState().ObserveOnMainThread().Subscribe(
        [this](const ui::ScreenStateInfo& info) {
            try {
                OnScreenState(info);
            } catch (...) {
                engine::Log::Exception(std::current_exception(), "UIPerformanceManager");
            }
        }));
}

void UIPerformanceManager::Update() {
    if (_isTracking && _perfMonitor) _perfMonitor->Update();
}

void UIPerformanceManager::OnScreenState(const ui::ScreenStateInfo& info) {
    using enum ui::ScreenStates;
    if (info.EventType != ui::ScreenEventType::Screen) return;
    // Comes before the check of `_isTracking`, because the home screen is what starts the
    // tracking. Its own `TransitionOut` is handled below like that of other screens, so it's the
    // first entry of a trail.
    if (info.ScreenState == TransitionIn && info.ScreenId == "HomeMenuScreen") {
        OnHomeScreen();
    } else if (_isTracking && info.ScreenState == TransitionIn) {
        BeginVisit();
    } else if (_isTracking && info.ScreenState == TransitionOut) {
        RecordVisit(info);
    }
}

void UIPerformanceManager::OnHomeScreen() {
    // Tracking that is already running passes even if `Enabled` has been cleared since. The trail
    // is then still reported, and tracking ends at the assignment below.
    if (!_isTracking && !Enabled) return;
    if (!PerfStatsEnabled) {
        _perfMonitor.reset();
    } else if (!_perfMonitor) {
        _perfMonitor.emplace();
    }
    // The first time the home screen shows there are no visits yet, and `Report` needs at least
    // one because it reads the first and the last.
    if (!_visitedScreens.empty()) Report();
    _isTracking = Enabled;
    BeginVisit();
}

void UIPerformanceManager::BeginVisit() {
    _startMemoryUsed = MustGetCurrentMemoryUsage();
    if (_perfMonitor) _perfMonitor->Start();
}

void UIPerformanceManager::RecordVisit(const ui::ScreenStateInfo& info) {
    // Stops before the statistics are read, so they cover just this visit. If reading the memory
    // throws afterwards, no visit is added.
    if (_perfMonitor) _perfMonitor->Stop();
    const ScreenPerfData& visit = _visitedScreens.emplace_back(ScreenPerfData{
        info.ScreenId, info.ScreenShowDuration, _startMemoryUsed, MustGetCurrentMemoryUsage(),
        _perfMonitor ? std::optional(_perfMonitor->GetPerfStats()) : std::nullopt});
    if (_perfMonitor) {
        engine::Log::Information(
            _perfMonitor->DebugString("[UIPerformanceManager] " + visit.ToString() + ":"));
    }
}

void UIPerformanceManager::Report() {
    // The delta spans the whole trail, from the start of the first visit to the end of the last,
    // including changes between visits.
    const int64_t start = _visitedScreens.front().StartMemoryUsed;
    const int64_t end = _visitedScreens.back().EndMemoryUsed;
    std::vector<std::string> trail;
    zek::telemetry::telemetry::client::v1::UIPerformanceEventData event;
    for (const ScreenPerfData& visit : _visitedScreens) {
        trail.push_back(visit.ToString());
        auto& screen = *event.add_visited_screens();
        screen.set_screen_i_d(visit.ScreenId);
        screen.set_time_shown_seconds(std::chrono::duration<double>(visit.TimeShown).count());
        screen.set_start_memory_used_bytes(visit.StartMemoryUsed);
        screen.set_end_memory_used_bytes(visit.EndMemoryUsed);
        // Left unset when the visit had no monitor, so that the receiver doesn't get statistics
        // full of zeros.
        if (visit.PerfStats) {
            *screen.mutable_perf_stats() = platform::StructUtils::ConvertToStruct(*visit.PerfStats);
        }
    }
    engine::Log::Information(base::CompositeFormat(
        "[UIPerformanceManager] Returned to home screen after {0} hops; start memory usage: {1}; "
        "end memory usage: {2}; memory usage delta: {3}; breadcrumb trail: {4}",
        _visitedScreens.size() - 1, FormatMemoryUsage(start), FormatMemoryUsage(end),
        FormatMemoryDelta(end - start), base::Join(trail, " -> ")));
    ZEK::Instance().Root()->MustGetManagerOfType<platform::ClientTelemetryManager>().SendEvent(
        event);
    _visitedScreens.clear();
}

}  // namespace game
