#pragma once

#include <string>
#include <vector>

#include "devtools/fightsim/FightSim.h"

namespace devtools::FightSimTable {

using Results = std::vector<FightSim::MatchupResult>;

/// The table of the results: a row of headings, and one for each matchup.
std::vector<std::vector<std::string>> Rows(const Results& results);

/// How fast the fights were played. Empty before the first result.
std::string Performance(const Results& results);

/// Both as lines, in columns. Empty before the first result.
std::string ToText(const Results& results);

}  // namespace devtools::FightSimTable
