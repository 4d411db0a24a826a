#pragma once

#include "devtools/debugmenu/IDebugMenuPanel.h"

namespace devtools {

/// Adds the panel "Example" with one control of each kind, to try them and to copy from.
DebugPanel& AddExampleMenu(IDebugMenuPanel& parent);

}  // namespace devtools
