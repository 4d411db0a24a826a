#pragma once

#include "ui/foundation/screens/ScreenStateInfo.h"

namespace ui {

/// The path of the event that goes with it; null for none.
const char* SoundOf(const ScreenStateInfo& info);

}  // namespace ui
