#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Numbers and names as all screens of trials write them. Numbers look alike in every language:
/// "1,234.5".
namespace ui::TrialsFormat {

std::string Points(int64_t points);
/// "+250" for a gain.
std::string SignedPoints(int64_t points);

int32_t RunsLeft(int32_t maxRuns, int32_t runsUsed);
/// Empty for a trial without a limit, whose `maxRuns` is below 1.
std::string RunsLeftText(int32_t maxRuns, int32_t runsUsed);

/// A name in capitals.
std::string Title(std::string_view value);
/// For a tier without a name of its own; the first has the index 0.
std::string TierLabel(int32_t tierIndex);
/// The player's place on a trial's leaderboard; below 1 there is none yet.
std::string RankText(int32_t rank);

/// What a multiplier adds or takes: "+12.5%", "-10%".
std::string EnergyMultiplier(double mult);

}  // namespace ui::TrialsFormat
