#pragma once

#include "ui/foundation/screens/ScreenStateInfo.h"

namespace ui {

/// Returns the path of the sound event for a change of screens, or null if there is none.
const char* SoundOf(const ScreenStateInfo& info);

}  // namespace ui
