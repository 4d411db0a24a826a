#pragma once

namespace devtools {

/// Shows over the running fight that the game is still being made, and hides that again. It ends
/// with the fight.
void ToggleWatermark();

}  // namespace devtools
