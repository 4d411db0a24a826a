/*
 * Names the string ids of the titles, descriptions and buttons in login error dialogs, so that
 * dialog code doesn't repeat the raw ids. The constants hold ids rather than the words shown, and
 * being inline they can be included in many sources without duplicate definitions.
 */
#pragma once

#include "ui/core/strings/Text.h"

namespace game {

/// Texts of the dialogs about failed logins.
namespace LoginErrorStrings {
inline constexpr ui::Text RegionTitle{"ID_ERRORS_LOGIN_BASE_REGION_TITLE"};
inline constexpr ui::Text RegionDescription{"ID_ERRORS_LOGIN_BASE_REGION_DESCRIPTION"};
// The only title here without a matching description, so a dialog has to get its body text
// elsewhere.
inline constexpr ui::Text BannedTitle{"ID_ERRORS_LOGIN_BASE_BANNED_TITLE"};
inline constexpr ui::Text KeychainTitle{"ID_ERRORS_LOGIN_BASE_KEYCHAIN_TITLE"};
inline constexpr ui::Text KeychainDescription{"ID_ERRORS_LOGIN_BASE_KEYCHAIN_DESCRIPTION"};
inline constexpr ui::Text StartOverTitle{"ID_ERRORS_LOGIN_BASE_START_OVER_TITLE"};
inline constexpr ui::Text StartOverDescription{"ID_ERRORS_LOGIN_BASE_START_OVER_DESCRIPTION"};
inline constexpr ui::Text NoRoomTitle{"ID_ERRORS_LOGIN_BASE_NO_ROOM_TITLE"};
inline constexpr ui::Text NoRoomDescription{"ID_ERRORS_LOGIN_BASE_NO_ROOM_DESCRIPTION"};
inline constexpr ui::Text ServerTitle{"ID_ERRORS_LOGIN_BASE_SERVER_TITLE"};
inline constexpr ui::Text ServerDescription{"ID_ERRORS_LOGIN_BASE_SERVER_DESCRIPTION"};
// Shares its id with the download errors, so changing that text also changes this button.
inline constexpr ui::Text RetryButton{"ID_ERRORS_DOWNLOAD_RETRY"};
inline constexpr ui::Text UpdateAppButton{"ID_ERRORS_LOGIN_BASE_UPDATE_APP"};
inline constexpr ui::Text CloseAppButton{"ID_ERRORS_LOGIN_BASE_CLOSE_APP"};
inline constexpr ui::Text StartOverButton{"ID_ERRORS_LOGIN_BASE_START_OVER"};
inline constexpr ui::Text CloseButton{"ID_ERRORS_LOGIN_BASE_CLOSE"};
}  // namespace LoginErrorStrings

}  // namespace game
