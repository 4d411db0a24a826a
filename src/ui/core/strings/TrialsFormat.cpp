/*
 * Turns the numbers of trials into texts. The formats come from `TrialsStrings` in the player's
 * language, the separators from the device's culture.
 */
#include "ui/core/strings/TrialsFormat.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/NumberFormat.h"
#include "base/Text.h"
#include "ui/core/strings/TrialsStrings.h"

namespace ui::TrialsFormat {

std::string Points(int64_t points) {
    return base::FormatNumber(points, "N0", base::Culture::Device());
}

// A loss already has its minus from `Points`, and zero gets no sign.
std::string SignedPoints(int64_t points) { return (points > 0 ? "+" : "") + Points(points); }

// More runs used than allowed count as none left: 3 - 5 gives 0.
int32_t RunsLeft(int32_t maxRuns, int32_t runsUsed) { return std::max(0, maxRuns - runsUsed); }

std::string RunsLeftText(int32_t maxRuns, int32_t runsUsed) {
    if (maxRuns < 1) return {};
    return base::CompositeFormat(std::string(TrialsStrings::RunsLeftFormat),
                                 RunsLeft(maxRuns, runsUsed), maxRuns);
}

std::string Title(std::string_view value) { return base::ToUpper(value); }

std::string TierLabel(int32_t tierIndex) {
    return base::CompositeFormat(std::string(TrialsStrings::TierFormat), tierIndex + 1);
}

std::string RankText(int32_t rank) {
    if (rank < 1) return TrialsStrings::RankUnranked;
    // The rank goes in as a text, already grouped: 1234 becomes "1,234".
    return base::CompositeFormat(std::string(TrialsStrings::RankFormat), Points(rank));
}

std::string EnergyMultiplier(double mult) {
    const auto percent = base::FormatNumber((mult - 1) * 100, "0.#", base::Culture::Device());
    // The sign is chosen after rounding, so 0.9999, a change of -0.01%, gives "+0%".
    return (percent.starts_with('-') ? "" : "+") + percent + "%";
}

}  // namespace ui::TrialsFormat
