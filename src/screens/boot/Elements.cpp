/*
 * Adds the boot screens and the elements used in them to the given registry in one call.
 */
#include "screens/boot/Elements.h"

#include "screens/boot/AgeVerificationScreen.h"
#include "screens/boot/BootScreens.h"
#include "screens/boot/DownloadProgressBar.h"
#include "screens/boot/DownloadStatusScreen.h"
#include "screens/boot/GameLoadingScreen.h"
#include "screens/boot/LanguageSelectScreen.h"
#include "screens/boot/LogInQueueScreen.h"
#include "screens/boot/LogoScreen.h"
#include "screens/boot/NoticeCountdownTimer.h"
#include "screens/boot/ServerNotice.h"
#include "screens/boot/StartScreen.h"
#include "screens/boot/WebViewModal.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterBootElements(toolkit::ElementRegistry& registry) {
    // A new boot element needs its type in this list and its header above. Contained elements are
    // listed beside their containers: LoadingTipView, for example, looks up a LoadingTip inside
    // itself.
    registry.Add<AgeVerificationScreen, DownloadBundleRow, DownloadProgressBar,
                 DownloadStatusScreen, GameLoadingScreen, LanguageSelectScreen, Legal, LoadingTip,
                 LoadingTipView, LogInQueueScreen, LogoScreen, NewDownloadStatusScreen,
                 NoticeCountdownTimer, PressStart, ServerNotice, StartScreen, WebViewModal>();
}

}  // namespace ui
