/*
 * Registers the elements of the boot screens, apart from `RegisterElements`, so that a registry
 * can be given these without the rest of the interface.
 */
#include "ui/boot/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/boot/AgeVerificationScreen.h"
#include "ui/boot/DownloadProgressBar.h"
#include "ui/boot/DownloadStatusScreen.h"
#include "ui/boot/GameLoadingScreen.h"
#include "ui/boot/LanguageSelectScreen.h"
#include "ui/boot/LogInQueueScreen.h"
#include "ui/boot/LogoScreen.h"
#include "ui/boot/NoticeCountdownTimer.h"
#include "ui/boot/ServerNotice.h"
#include "ui/boot/StartScreen.h"
#include "ui/boot/WebViewModal.h"

namespace ui {

void RegisterBootElements(toolkit::ElementRegistry& registry) {
    // Rows and views used inside the screens are listed beside the screens themselves, since each
    // class is registered on its own.
    registry.Add<AgeVerificationScreen, DownloadBundleRow, DownloadProgressBar,
                 DownloadStatusScreen, GameLoadingScreen, LanguageSelectScreen, LoadingTip,
                 LoadingTipView, LogInQueueScreen, LogoScreen, NewDownloadStatusScreen,
                 NoticeCountdownTimer, ServerNotice, StartScreen, WebViewModal>();
}

}  // namespace ui
