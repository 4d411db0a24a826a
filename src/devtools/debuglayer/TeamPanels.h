#pragma once

namespace devtools {

class DebugLayer;

/// Adds a panel for each team, which tells how its fighters are, and one for the memory of the
/// simulation.
void AddTeamPanels(DebugLayer& layer);

/// Opens the teams' panels; open ones tell of something else, in turn.
void ToggleDebugMode();
/// A fight on this device goes slower, in two steps, and then as before.
void ToggleDebugTimeScale();

}  // namespace devtools
