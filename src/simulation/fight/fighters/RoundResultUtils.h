#pragma once

#include "simulation/core/Frame.h"

/// Who won the round. Once that is decided, health doesn't change any more.
namespace simulation::RoundResultUtils {

/// Lets the team win the round; the other one loses.
void Win(Frame& f, EntityRef team);
/// Chance decides which of the two teams wins.
void Draw(Frame& f, EntityRef team);
bool IsRoundOver(const Frame& f);

}  // namespace simulation::RoundResultUtils
