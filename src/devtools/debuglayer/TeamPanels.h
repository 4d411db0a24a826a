#pragma once

namespace devtools {

class DebugLayer;

/// Adds a panel for each team that shows the state of its fighters, and one for the simulation's
/// memory.
void AddTeamPanels(DebugLayer& layer);

/// Opens the teams' panels. If they are already open, switches them to the next view.
void ToggleDebugMode();
/// Slows a local fight down in two steps, and then restores normal speed.
void ToggleDebugTimeScale();

}  // namespace devtools
