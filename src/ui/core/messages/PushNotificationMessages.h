#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

/// Asks the player for the permission to show notifications, then tells the server how to reach the
/// device.
struct TrovRequestDeviceToken : IUIMessage {};

/// Asks for the device's token without a question to the player.
struct TrovGetDeviceToken : IUIMessage {};

/// What servers reach the device by from now on.
struct TrovSetDeviceToken : IUIMessage {
    explicit TrovSetDeviceToken(std::string token) : Token(std::move(token)) {}
    std::string Token;
};

/// The player wants none of these kinds of notifications, and all others.
struct TrovSetMutedNotificationCategoriesMessage : IUIMessage {
    explicit TrovSetMutedNotificationCategoriesMessage(std::vector<std::string> mutedCategoryIds,
                                                       std::function<void(bool)> onSaved = {})
        : MutedCategoryIds(std::move(mutedCategoryIds)), OnSaved(std::move(onSaved)) {}
    std::vector<std::string> MutedCategoryIds;
    std::function<void(bool)> OnSaved;
};

}  // namespace ui
