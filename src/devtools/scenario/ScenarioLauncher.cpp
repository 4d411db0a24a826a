/*
 * Guards the mission loop so that one runs at a time, and ties it to the game's lifetime. `Start`
 * fills `running`, creates a `LoopKeeper` in the scene and awaits the loop; a scope guard undoes
 * both, however the loop ends. `Cancel` and the keeper only signal the token, and the loop then
 * ends by itself.
 */
#include "devtools/scenario/ScenarioLauncher.h"

#include "base/CompositeFormat.h"
#include "base/ScopeGuard.h"
#include "base/Text.h"
#include "devtools/memory/MemorySnapshotCapture.h"
#include "devtools/scenario/ScenarioOps.h"
#include "engine/core/CreateKept.h"
#include "engine/device/Log.h"
#include "screens/hud/PauseMenu.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace devtools::ScenarioLauncher {

using MissionLoopScenario::Options;

namespace {

// Set exactly while a loop is running, so it is both the lock and the means to cancel.
std::optional<base::CancellationSource> running;

/// Cancels the loop when the game quits, and resumes fights that were paused because the window
/// isn't focused.
class LoopKeeper final : public engine::Component {
public:
    void OnQuit() override { Cancel(); }
    void Update() override {
        auto* const screens = ui::ScreenManager::Instance();
        if (screens && screens->TopOfOverlayStackID() == "PauseMenu") {
            screens->CloseOverlay<ui::PauseMenu>();
        }
    }
};

// Three rounds with a callback at `Home` and the filter {1, 3} give "MissionLoop x3
// (snapshot@Home) [filter=1,3]".
std::string LabelOf(int iterations, const Options& options) {
    std::string label = "MissionLoop x" + std::to_string(iterations);
    if (options.OnIteration) {
        label += " (snapshot@" + std::string(base::TextOf(options.SnapshotPoint)) + ")";
    }
    if (!options.OnIterationFilter) return label;
    std::vector<std::string> filter;
    for (const int each : *options.OnIterationFilter) filter.push_back(std::to_string(each));
    return label + " [filter=" + base::Join(filter, ",") + "]";
}

}  // namespace

base::Task<> Start(int iterations, Options options) {
    if (running) {
        throw base::InvalidOperationError("a scenario is already running — cancel it first");
    }
    // Built before `options` is moved into the loop.
    const std::string label = "'" + LabelOf(iterations, options) + "'";
    ScenarioOps::Log("starting " + label);
    running.emplace();
    const engine::Ref<LoopKeeper> keeper = engine::CreateKept<LoopKeeper>("ScenarioLauncher");
    // Also runs if the game ends before the loop does.
    const base::ScopeGuard end([keeper] {
        running.reset();
        // When the game quits, the keeper may be gone before the loop has ended.
        if (keeper) engine::Destroy(keeper->SceneNode());
    });
    // The loop's error is held until `Get`, so that a cancellation can be logged and still reach
    // the caller.
    const auto loop = MissionLoopScenario::Run(iterations, std::move(options), running->Token());
    co_await loop.Ended();
    try {
        loop.Get();
        ScenarioOps::Log(label + " finished");
    } catch (const base::CancelledError&) {
        ScenarioOps::Log(label + " cancelled");
        throw;
    }
}

// `running` is reset by `Start` when the loop has ended, not here.
void Cancel() {
    if (running) running->Cancel();
}

bool IsRunning() { return running.has_value(); }

Options TakingMemorySnapshots() {
    const auto capture = [](int round) -> base::Task<> {
        (void)co_await MemorySnapshotCaptureRuntime::CaptureAsync(
            "MissionLoop_" + std::to_string(round), MemorySnapshotCaptureRuntime::DefaultFlags,
            "MissionLoop", round, 1);
    };
    return {.OnIteration = capture, .SnapshotPoint = MissionLoopScenario::SnapshotPoint::Home};
}

}  // namespace devtools::ScenarioLauncher
