#pragma once

#include "ui/core/messages/IUIMessage.h"

namespace ui {

/// Asks the player for the permission to show notifications, then tells the server how to reach the
/// device.
struct TrovRequestDeviceToken : IUIMessage {};

}  // namespace ui
