#pragma once

#include <exception>
#include <optional>
#include <string>

#include "ui/core/strings/Text.h"

namespace ui {

namespace RefusalStrings {
inline constexpr Text MaintenanceTitle{"ID_ERRORS_LOGIN_BASE_MAINTENANCE_TITLE"};
inline constexpr Text VersionTitle{"ID_ERRORS_LOGIN_BASE_VERSION_TITLE"};
inline constexpr Text VersionDescription{"ID_ERRORS_LOGIN_BASE_VERSION_DESCRIPTION"};
}  // namespace RefusalStrings

/// Tells the player why the server refuses all calls.
struct RefusalNotice {
    std::string Title, Description;
};

/// Returns a notice if `error` was caused by maintenance or a required update.
std::optional<RefusalNotice> FindRefusalNotice(const std::exception_ptr& error);

}  // namespace ui
