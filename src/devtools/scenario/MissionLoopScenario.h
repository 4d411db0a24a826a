#pragma once

#include <functional>
#include <optional>
#include <set>

#include "base/Cancellation.h"
#include "base/Fields.h"
#include "base/Task.h"

/// Plays the first fight of the same mission repeatedly. Each round starts at home, selects the
/// mission, its team and the fight, loses it, and returns home.
namespace devtools::MissionLoopScenario {

/// The moment in a round at which `OnIteration` is called.
enum class SnapshotPoint {
    Home,        ///< back home, at the end of the round
    FightBegin,  ///< as soon as the fighters can move
    PostFight,   ///< while the result is shown
};
ENUM_NAMES(SnapshotPoint, Home, FightBegin, PostFight)

struct Options {
    /// Called with the round's number, starting at 1. The loop waits for the returned task.
    std::function<base::Task<>(int)> OnIteration;
    /// The rounds in which to call `OnIteration`; all if not set.
    std::optional<std::set<int>> OnIterationFilter;
    devtools::MissionLoopScenario::SnapshotPoint SnapshotPoint = SnapshotPoint::PostFight;
    bool Verbose = true;
};

/// Fails as soon as the game doesn't proceed as expected, and leaves it on the current screen.
base::Task<> Run(int iterations, Options options = {}, base::CancellationToken token = {});

}  // namespace devtools::MissionLoopScenario
