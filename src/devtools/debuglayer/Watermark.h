#pragma once

namespace devtools {

/// Shows or hides a watermark over the running fight, which marks the game as unfinished. It is
/// removed with the fight.
void ToggleWatermark();

}  // namespace devtools
