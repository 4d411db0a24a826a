/*
 * Shows and closes the screens seen while the game loads, and holds the tree back meanwhile. The
 * logo step waits for a timer, the loading step for a download and then for its screen, and the
 * closing step for a running transition. Callbacks report through shared flags instead of the step
 * itself, so they can still run after it is gone. Download size, text and progress reach the
 * loading screen through subjects.
 */
#include "game/steps/flow/LoadingSteps.h"

#include "base/Unhandled.h"
#include "downloads/DownloadSize.h"
#include "engine/device/Log.h"
#include "game/downloads/DownloadSteps.h"
#include "game/flow/GameStateContext.h"
#include "screens/boot/GameLoadingScreen.h"
#include "screens/boot/LogoScreen.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

using enum BehaviourStatus;
using downloads::DownloadState;

void Behaviour_LogoScreen::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    // A new flag for each run, so a late callback of an earlier run can't complete this one.
    const auto isComplete = std::make_shared<bool>(false);
    _isFlowComplete = isComplete;
    if (auto* const screens = ui::ScreenManager::Instance()) {
        screens->ShowScreen<ui::LogoScreen>(std::make_shared<ui::LogoScreenData>());
    }
    _timer = base::Timer(SplashTime).Subscribe([isComplete] {
        // Looked up again because the manager may have gone since the timer began. The flag is set
        // even then, so the step can't hang.
        if (auto* const screens = ui::ScreenManager::Instance()) {
            screens->CloseScreen<ui::LogoScreen>();
        }
        *isComplete = true;
    });
}

BehaviourStatus Behaviour_LogoScreen::OnUpdate(GameStateContext&) {
    return *_isFlowComplete ? Succeeded : Running;
}

void Behaviour_LoadScreen::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    const auto isShowing = std::make_shared<bool>(false);
    _isLoadScreenShowing = isShowing;
    auto* const screens = ui::ScreenManager::Instance();
    // Without a manager there is no screen to wait for, so the flag is set at once and the step
    // can finish.
    if (!screens || screens->IsShowing<ui::GameLoadingScreen>()) {
        *isShowing = true;
        const auto top = screens ? screens->TopOfScreenStack() : std::nullopt;
        const auto shown =
            top ? std::dynamic_pointer_cast<ui::GameLoadingData>(top->Data) : nullptr;
        // Takes over the subject that the visible screen was created with. Values sent to this
        // step's own subject wouldn't reach that screen.
        if (shown) _downloadModeSubject = shown->DownloadModeSubject;
        return;
    }
    const auto data = std::make_shared<ui::GameLoadingData>(
        context.LoadingProgressSubject, context.LoadingStepSubject, _downloadModeSubject);
    data->ShowTransitionIn = data->ShowTransitionOut = false;
    data->ShowCallback = [isShowing] { *isShowing = true; };
    screens->HideHeader();
    // The screen is shown from the callback, so that it isn't removed together with the old ones.
    screens->ClearToRoot([data] {
        if (auto* const there = ui::ScreenManager::Instance()) {
            there->ShowScreen<ui::GameLoadingScreen>(data);
        }
    });
}

BehaviourStatus Behaviour_LoadScreen::OnUpdate(GameStateContext& context) {
    // Once this is false it stays false, so the download isn't polled again while the step waits
    // for the screen.
    if (_isDownloading) _isDownloading = FollowDownload(context);
    if (_isDownloading) return Running;
    _downloadModeSubject.OnNext(0);
    context.LoadingProgressSubject.OnNext({0.f, DEFAULT_LOCALIZED_STRING});
    return *_isLoadScreenShowing ? Succeeded : Running;
}

// First waits for the task that delivers the handle, then polls the handle on each update. If the
// task fails, the error is logged and loading goes on without the download.
bool Behaviour_LoadScreen::FollowDownload(GameStateContext& context) {
    if (!_download) {
        if (!_downloadTask.IsDone()) return true;
        if (const auto error = _downloadTask.Error()) {
            engine::Log::Error(Name() +
                               " failed to resolve download handle: " + base::MessageOf(error));
            return false;
        }
        _download = _downloadTask.Get();
    }
    // The handle is null if the step was created without a download.
    if (!_download || _download->State() == DownloadState::Succeeded) return false;

    const downloads::IDownloadHandle& job = *_download;
    const auto size = [](int64_t bytes) { return downloads::DownloadSize::Format(bytes, 1); };
    std::string details;
    // An unknown total leaves the details empty. With a total of 1000 bytes and no speed, only the
    // total is shown. At 200 bytes per second with 400 loaded, the text holds the sizes of 400,
    // 1000 and 200.
    if (job.TotalBytes > 0) {
        details = job.BytesPerSecond < 1
                      ? " (" + size(job.TotalBytes) + ")"
                      : " (" + size(job.DownloadedBytes) + "/" + size(job.TotalBytes) + " @ " +
                            size(job.BytesPerSecond) + "/s)";
    }
    _downloadModeSubject.OnNext(job.TotalBytes);
    context.LoadingStepSubject.OnNext(
        ui::StringUtils::Format(ui::BootStrings::Downloading, job.Classification));
    context.LoadingProgressSubject.OnNext({job.Progress(), details});
    // Success was handled above, so a job that is complete here normally ended without it and
    // needs a successor.
    if (job.Completion().IsDone()) return FollowNext();
    return true;
}

// Gives up on a cancelled download or if there is no manager. Otherwise the retry replaces the
// handle, and the next update follows it in the same way.
bool Behaviour_LoadScreen::FollowNext() {
    auto* const manager = downloads::DownloadManager::Current();
    if (!manager || _download->State() == DownloadState::Cancelled) {
        engine::Log::Error(Name() + " doesn't wait for the cancelled download " +
                           _download->Classification);
        return false;
    }
    _download = DownloadRetries::Next(*manager, _download);
    return true;
}

BehaviourStatus Behaviour_CloseLoadScreen::OnUpdate(GameStateContext&) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens || !screens->StackContains<ui::GameLoadingScreen>()) return Succeeded;
    // Wait until the screen on top of it has finished its transition.
    using enum ui::ScreenStates;
    const auto state = screens->CurrentState();
    // The step checks again on its next update, and closes the screen only when no transition is
    // running.
    if (state == TransitionIn || state == TransitionOut) return Running;
    screens->CloseScreen<ui::GameLoadingScreen>();
    return Succeeded;
}

}  // namespace game
