#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Formats numbers and names for all screens of trials.
namespace ui::TrialsFormat {

std::string Points(int64_t points);
/// Adds a sign to gains: "+250".
std::string SignedPoints(int64_t points);

int32_t RunsLeft(int32_t maxRuns, int32_t runsUsed);
/// Returns an empty string for a trial without a limit, whose `maxRuns` is below 1.
std::string RunsLeftText(int32_t maxRuns, int32_t runsUsed);

/// Converts a name to capitals.
std::string Title(std::string_view value);
/// Returns a label for a tier without a name of its own. The first tier has the index 0.
std::string TierLabel(int32_t tierIndex);
/// Formats the player's rank on a trial's leaderboard. A rank below 1 means that there is none yet.
std::string RankText(int32_t rank);

/// Formats a multiplier as a difference in percent: "+12.5%", "-10%".
std::string EnergyMultiplier(double mult);

}  // namespace ui::TrialsFormat
