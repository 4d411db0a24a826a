#pragma once

#include "devtools/panels/IDebugMenuPanel.h"

namespace devtools {

/// Adds a panel with options for fights: a button that ends the fight, the watermark, labels over
/// the fighters, and the overlays of training fights.
DebugPanel& AddFightMenu(IDebugMenuPanel& parent);

DebugPanel& AddTrainingMenu(IDebugMenuPanel& parent);

/// Adds a panel that shows or hides the labels over fighters, and sets their look.
DebugPanel& AddEntityInWorldMenu(IDebugMenuPanel& parent);

}  // namespace devtools
