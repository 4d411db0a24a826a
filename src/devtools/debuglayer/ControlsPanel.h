#pragma once

namespace devtools {

class DebugLayer;

/// Adds a panel with what developers do in a fight beside fighting: they run scripts, have special
/// moves for nothing, and switch the computer and the fingers on and off.
void AddControlsPanel(DebugLayer& layer);

/// The team's fighter uses the special move, or gets the energy for it first. Teams count from 1,
/// moves from 0.
void DebugSpecialButtonPressed(int team, int index);

}  // namespace devtools
