#pragma once

#include "devtools/panels/IDebugMenuPanel.h"

namespace devtools {

/// What developers switch on in fights: a button that ends them, a watermark, labels over the
/// fighters, and what lies over those for training.
DebugPanel& AddFightMenu(IDebugMenuPanel& parent);

DebugPanel& AddTrainingMenu(IDebugMenuPanel& parent);

/// How the labels over fighters look, and whether they are there.
DebugPanel& AddEntityInWorldMenu(IDebugMenuPanel& parent);

}  // namespace devtools
