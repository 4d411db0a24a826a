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

/// Follows the player from screen to screen, and whenever the home screen comes back reports to the
/// server which screens there were on the way and what they took. The boot scene has one, which
/// stays.
class UIPerformanceManager : public engine::Component {
public:
    OBJECT_FIELDS(UIPerformanceManager, Component)

    // As the server wants it.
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
