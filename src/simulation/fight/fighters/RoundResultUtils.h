#pragma once

#include "simulation/core/Frame.h"

/// The result of the round. Once it is decided, no fighter's health changes any more.
namespace simulation::RoundResultUtils {

/// Makes the team win the round and its opponent lose.
void Win(Frame& f, EntityRef team);
/// Picks one of the two teams as the winner at random.
void Draw(Frame& f, EntityRef team);
bool IsRoundOver(const Frame& f);

}  // namespace simulation::RoundResultUtils
