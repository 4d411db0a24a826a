#pragma once

namespace devtools {

class DebugLayer;

/// Adds the panels about the current fight: frame data, the player's input, the network.
void AddFightPanels(DebugLayer& layer);

}  // namespace devtools
