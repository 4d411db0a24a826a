/*
 * Holds the text IDs for two download dialogs: the one that asks whether to download and the one
 * that reports a failed download. The constants are inline, so the source files that include this
 * header share one definition of each.
 */
#pragma once

#include "ui/core/strings/Text.h"

namespace game {

namespace AskForDownloadStrings {
inline constexpr ui::Text Title{"ID_DOWNLOAD_BOOT_BASE_TITLE"};
inline constexpr ui::Text Message{"ID_DOWNLOAD_BOOT_BASE_MESSAGE"};
inline constexpr ui::Text ConfirmButton{"ID_DOWNLOAD_BOOT_BASE_CONFIRM"};
inline constexpr ui::Text DeclineButton{"ID_DOWNLOAD_BOOT_BASE_DECLINE"};
inline constexpr ui::Text ConfirmDeclineMeansExitMessage{
    "ID_DOWNLOAD_BOOT_BASE_DECLINE_MEANS_EXIT"};
// Label of the declining button in the second prompt, which appears after the player has clicked
// DeclineButton in the first.
inline constexpr ui::Text RedeclineButton{"ID_DOWNLOAD_BOOT_BASE_REDECLINE"};
}  // namespace AskForDownloadStrings

namespace DownloadErrorStrings {
inline constexpr ui::Text DownloadErrorTitle{"ID_ERRORS_DOWNLOAD_TITLE"};
inline constexpr ui::Text NetworkDescription{"ID_ERRORS_DOWNLOAD_NETWORK"};
inline constexpr ui::Text StorageDescription{"ID_ERRORS_DOWNLOAD_STORAGE"};
inline constexpr ui::Text GenericDescription{"ID_ERRORS_DOWNLOAD_GENERIC"};
inline constexpr ui::Text RetryButton{"ID_ERRORS_DOWNLOAD_RETRY"};
inline constexpr ui::Text ExitAppButton{"ID_ERRORS_DOWNLOAD_EXIT_APP"};
inline constexpr ui::Text StorageSettingsButton{"ID_ERRORS_DOWNLOAD_STORAGE_SETTINGS"};
}  // namespace DownloadErrorStrings

}  // namespace game
