/*
 * Turns matchup results into text. Rows formats the cells, Performance sums up the speed over all
 * matchups, and ToText joins both, padding the cells into columns.
 */
#include "devtools/fightsim/FightSimTable.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/Text.h"

namespace devtools {
namespace {

// Formats with the device's culture, so separators in the numbers may differ between devices.
template <class... T>
std::string Format(std::string_view format, const T&... values) {
    return base::CompositeFormat(base::Culture::Device(), format, values...);
}

/// Returns a dash if `whole` is 0.
std::string Percent(double part, double whole) {
    return whole > 0 ? Format("{0:F0}%", part / whole * 100) : "-";
}

std::string Duration(const FightSim::MatchupResult& result) {
    if (!result.Fights()) return "-";
    // The average is cut to whole seconds: 754 s over 10 fights give 75, shown as "1:15".
    const int seconds = static_cast<int>(result.TotalSeconds / result.Fights());
    return Format("{0}:{1:D2}", seconds / 60, seconds % 60);
}

}  // namespace

std::vector<std::vector<std::string>> FightSimTable::Rows(const Results& results) {
    std::vector<std::vector<std::string>> rows = {{"Matchup", "Left W", "Right W", "Draw", "Failed",
                                                   "Left Win%", "Left HP", "Right HP", "Duration"}};
    for (const FightSim::MatchupResult& result : results) {
        // The cells must match the headings in number and order, since ToText sizes its columns by
        // the first row. The win rate leaves out draws: 3 wins, 1 loss and 2 draws give 75%.
        // Health is averaged over all decided and drawn fights.
        rows.push_back({result.Name, std::to_string(result.LeftWins),
                        std::to_string(result.RightWins), std::to_string(result.Draws),
                        std::to_string(result.Failures),
                        Percent(result.LeftWins, result.LeftWins + result.RightWins),
                        Percent(result.TotalLeftHealth, result.Fights()),
                        Percent(result.TotalRightHealth, result.Fights()), Duration(result)});
    }
    return rows;
}

std::string FightSimTable::Performance(const Results& results) {
    if (results.empty()) return "";
    int64_t frames = 0;
    double ms = 0;
    for (const FightSim::MatchupResult& result : results) {
        frames += result.TotalFrames;
        ms += result.TotalMs;
    }
    // Below one millisecond the rate is shown as 0, which also avoids dividing by zero. 9000
    // frames in 1500 ms give 6000 fps.
    return Format("Sim Performance: {0:F0} fps ({1} frames in {2:F1}s)",
                  ms < 1 ? 0 : static_cast<double>(frames) / ms * 1000, frames, ms / 1000);
}

std::string FightSimTable::ToText(const Results& results) {
    if (results.empty()) return "";
    const auto rows = Rows(results);
    std::vector<size_t> widths(rows.front().size());
    for (const auto& row : rows) {
        for (size_t i = 0; i < row.size(); ++i) {
            // Widths are measured in the same way here and for the padding below, so the
            // subtraction there can't go below zero and wrap around.
            widths[i] = std::max(widths[i], base::CountCharacters(row[i]));
        }
    }
    std::string text = Performance(results) + "\n";
    for (const auto& row : rows) {
        // Align names to the left and numbers to the right.
        for (size_t i = 0; i < row.size(); ++i) {
            const std::string blanks(widths[i] - base::CountCharacters(row[i]), ' ');
            text += i == 0 ? row[i] + blanks : "  " + blanks + row[i];
        }
        text += "\n";
    }
    return text;
}

}  // namespace devtools
