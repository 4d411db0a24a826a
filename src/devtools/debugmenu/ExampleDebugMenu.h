#pragma once

#include "devtools/panels/IDebugMenuPanel.h"

namespace devtools {

/// Adds the panel "Example" with one control of each kind, to try them and to copy from.
DebugPanel& AddExampleMenu(IDebugMenuPanel& parent);

/// Fills the menu with many buttons, to try how it scrolls and how they go and rest. Nothing calls
/// it; a developer who works on the menu does for as long as he needs it.
namespace DebugMenuTest {

void AddTestPanel(IDebugMenuPanel& root);
/// "foobar24" removes thirty of them, "foobar42" lets them rest or wakes them.
void AddTestButtons(IDebugMenuPanel& root);

}  // namespace DebugMenuTest

}  // namespace devtools
