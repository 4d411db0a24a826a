#include "devtools/scenario/ScenarioLauncher.h"

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "devtools/scenario/ScenarioOps.h"
#include "engine/device/Log.h"

namespace devtools::ScenarioLauncher {

using MissionLoopScenario::Options;

namespace {

std::optional<base::CancellationSource> running;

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
    const std::string label = "'" + LabelOf(iterations, options) + "'";
    ScenarioOps::Log("starting " + label);
    running.emplace();
    const auto loop = MissionLoopScenario::Run(iterations, std::move(options), running->Token());
    co_await loop.Ended();
    running.reset();
    try {
        loop.Get();
        ScenarioOps::Log(label + " finished");
    } catch (const base::CancelledError&) {
        ScenarioOps::Log(label + " cancelled");
        throw;
    }
}

void Cancel() {
    if (running) running->Cancel();
}

bool IsRunning() { return running.has_value(); }

}  // namespace devtools::ScenarioLauncher
