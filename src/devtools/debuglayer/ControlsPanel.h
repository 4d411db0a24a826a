#pragma once

namespace devtools {

class DebugLayer;

/// Adds a panel with debug controls for fights: buttons that run scripts and trigger special moves
/// without their cost, and switches for the AI and the touch controls.
void AddControlsPanel(DebugLayer& layer);

/// Makes the team's fighter use a special move. If the team lacks the energy, only grants it; the
/// next call then triggers the move. Teams count from 1, moves from 0.
void DebugSpecialButtonPressed(int team, int index);

}  // namespace devtools
