#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/UtcTime.h"
#include "engine/core/Component.h"
#include "game/diagnostics/PerfMonitor.h"

namespace ui {
struct ScreenStateInfo;
}

namespace game {

/// Records the time, memory and performance of each screen that the player visits. The report is
/// sent when the player returns to the home screen. The boot scene contains the only instance,
/// which stays for the whole session.
class UIPerformanceManager : public engine::Component {
public:
    OBJECT_FIELDS(UIPerformanceManager, Component)

    // Set by the server's telemetry config.
    static inline bool Enabled = false;
    static inline bool PerfStatsEnabled = false;

    void OnCreate() override;
    void OnStart() override;
    void Update() override;
    void OnDestroy() override { _subs.Clear(); }

private:
    struct ScreenPerfData {
        std::string ScreenId;
        base::Ticks TimeShown;
        int64_t StartMemoryUsed, EndMemoryUsed;
        std::optional<game::PerfStats> PerfStats;

        std::string ToString() const;
    };

    void OnScreenState(const ui::ScreenStateInfo& info);
    void OnHomeScreen();
    void BeginVisit();
    void RecordVisit(const ui::ScreenStateInfo& info);
    void Report();

    bool _isTracking = false;
    std::optional<PerfMonitor> _perfMonitor;
    int64_t _startMemoryUsed = 0;
    std::vector<ScreenPerfData> _visitedScreens;
    base::DisposableCollection _subs;
};

}  // namespace game
