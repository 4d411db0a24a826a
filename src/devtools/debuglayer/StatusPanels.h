#pragma once

namespace devtools {

class DebugLayer;

/// Adds the panels that tell how the program fares: frames and network, memory, screens, timelines.
void AddStatusPanels(DebugLayer& layer);

}  // namespace devtools
