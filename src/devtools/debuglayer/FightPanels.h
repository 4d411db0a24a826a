#pragma once

namespace devtools {

class DebugLayer;

/// Adds the panels that tell what goes on in a fight: frame data, the player's input, the network.
void AddFightPanels(DebugLayer& layer);

}  // namespace devtools
