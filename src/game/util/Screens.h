#pragma once

#include "base/Exception.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

/// Returns the screen manager. Throws if there is none yet.
inline ui::ScreenManager& Screens() {
    auto* const screens = ui::ScreenManager::Instance();
    return screens ? *screens
                   : throw base::InvalidOperationError("The screen manager doesn't exist yet");
}

}  // namespace game
