#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

/// Asks the player for permission to show notifications, then registers the device with the server.
struct TrovRequestDeviceToken : IUIMessage {};

/// Requests the device's token without asking the player.
struct TrovGetDeviceToken : IUIMessage {};

/// Sets the token by which servers reach the device from now on.
struct TrovSetDeviceToken : IUIMessage {
    explicit TrovSetDeviceToken(std::string token) : Token(std::move(token)) {}
    std::string Token;
};

/// Mutes notifications of these categories and unmutes all others.
struct TrovSetMutedNotificationCategoriesMessage : IUIMessage {
    explicit TrovSetMutedNotificationCategoriesMessage(std::vector<std::string> mutedCategoryIds,
                                                       std::function<void(bool)> onSaved = {})
        : MutedCategoryIds(std::move(mutedCategoryIds)), OnSaved(std::move(onSaved)) {}
    std::vector<std::string> MutedCategoryIds;
    std::function<void(bool)> OnSaved;
};

}  // namespace ui
