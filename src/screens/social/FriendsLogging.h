#pragma once

#include <string>
#include <string_view>

#include "engine/device/Log.h"

namespace ui {

/// Logs what the friends screen does. Each line begins with a prefix that names the component, like
/// "[Friends] [FriendsScreenBlockedState]".
struct FriendsLogging {
    std::string Prefix;

    void Log(std::string_view message) const {
        engine::Log::Information(Prefix + " " + std::string(message));
    }
};

}  // namespace ui
