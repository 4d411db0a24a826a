#pragma once

#include "devtools/panels/IDebugMenuPanel.h"

namespace devtools {

/// Adds the panel "Example" with one control of each kind, to try them out and to copy from.
DebugPanel& AddExampleMenu(IDebugMenuPanel& parent);

/// Fills the menu with many buttons, to test how it scrolls and how buttons are removed and
/// disabled. Nothing calls these functions; add a call while you work on the menu.
namespace DebugMenuTest {

void AddTestPanel(IDebugMenuPanel& root);
/// "foobar24" removes thirty of the buttons, "foobar42" disables or enables them.
void AddTestButtons(IDebugMenuPanel& root);

}  // namespace DebugMenuTest

}  // namespace devtools
