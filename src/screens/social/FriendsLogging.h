#pragma once

#include <string>
#include <string_view>

#include "engine/device/Log.h"

namespace ui {

/// Tells in the log what the friends screen does. The prefix names who tells it:
/// "[Friends] [FriendsScreenBlockedState]".
struct FriendsLogging {
    std::string Prefix;

    void Log(std::string_view message) const {
        engine::Log::Information(Prefix + " " + std::string(message));
    }
};

}  // namespace ui
