#pragma once

namespace devtools {

class DebugLayer;

/// Adds the panels about the program's state: frame times and network, memory, screens, timelines.
void AddStatusPanels(DebugLayer& layer);

}  // namespace devtools
