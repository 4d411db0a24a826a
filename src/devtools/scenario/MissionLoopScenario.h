#pragma once

#include <functional>
#include <optional>
#include <set>

#include "base/Cancellation.h"
#include "base/Fields.h"
#include "base/Task.h"

/// Plays the same mission's first fight over and over: from home through the choice of the mission,
/// of its team and its fight to a defeat, and back home.
namespace devtools::MissionLoopScenario {

/// When a round may hand over to its caller.
enum class SnapshotPoint {
    Home,        ///< back home, at the round's end
    FightBegin,  ///< the fighters may move
    PostFight,   ///< the result is on show
};
ENUM_NAMES(SnapshotPoint, Home, FightBegin, PostFight)

struct Options {
    /// Given the round's number, from 1 on. The loop goes on once its task has ended.
    std::function<base::Task<>(int)> OnIteration;
    std::optional<std::set<int>> OnIterationFilter;  ///< only in these rounds
    devtools::MissionLoopScenario::SnapshotPoint SnapshotPoint = SnapshotPoint::PostFight;
    bool Verbose = true;
};

/// Fails as soon as the game doesn't lead on, which may be on any screen.
base::Task<> Run(int iterations, Options options = {}, base::CancellationToken token = {});

}  // namespace devtools::MissionLoopScenario
