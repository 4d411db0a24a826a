#pragma once

#include <string>
#include <vector>

#include "devtools/fightsim/FightSim.h"

namespace devtools::FightSimTable {

using Results = std::vector<FightSim::MatchupResult>;

/// Returns the results as a table: a row of headings, and a row for each matchup.
std::vector<std::vector<std::string>> Rows(const Results& results);

/// Describes how fast the fights were simulated. Empty before the first result.
std::string Performance(const Results& results);

/// Returns the performance and the table as aligned plain text. Empty before the first result.
std::string ToText(const Results& results);

}  // namespace devtools::FightSimTable
