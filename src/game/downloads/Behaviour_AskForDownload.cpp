/*
 * Decides whether the content for the start is downloaded now, asks the player if needed, and
 * waits for the download. `DoTask` hands the shared state to the static coroutine `Run`, which
 * prepares a job to learn its size and then skips, cancels or starts it. `AskPlayer` puts up to
 * two questions in one dialog, and `Answer` turns each click into a result and reports it to the
 * tracking. The status sweep must have ended before, since its statistics are read once at the
 * beginning.
 */
#include "game/downloads/Behaviour_AskForDownload.h"

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "downloads/DownloadSize.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/downloads/DownloadGameService.h"
#include "game/downloads/DownloadStrings.h"
#include "game/util/NorvuUtils.h"
#include "game/util/Screens.h"
#include "platform/core/Root.h"
#include "screens/boot/DownloadProgress.h"
#include "ui/modals/SimpleDialogData.h"

namespace game {

using downloads::DownloadPriority;
using ui::StandardButtonStyle;
using enum AskForDownloadPrompt;

namespace {

/// Preference with the app version for which the player has agreed to the download.
constexpr const char* ConfirmedVersionKey = "last_ask_for_download_confirmation_version";
// Used both to show and to close the overlay, so the two calls can't drift apart.
constexpr const char* Dialog = "SimpleDialog";

/// Shows a question in the dialog. Only the dialog's data own the pending answer, so the wait ends
/// with an error if the dialog is destroyed.
base::Task<bool> Ask(ui::SimpleDialogData& dialog, std::string message, const ui::Text& decline) {
    // Each button's handler holds a copy of this source, and the local one is gone when the
    // function returns. `TrySetResult` lets a second click pass without an error.
    const base::TaskCompletionSource<bool> answer;
    const auto button = [&](const ui::Text& label, StandardButtonStyle style, bool agrees) {
        return std::make_shared<ui::StandardButtonData>(
            label, style, [=](ui::BaseButtonData&) { answer.TrySetResult(agrees); });
    };
    dialog.SetMessage(std::move(message));
    dialog.SetButtons(
        {button(decline, StandardButtonStyle::Secondary, false),
         button(AskForDownloadStrings::ConfirmButton, StandardButtonStyle::Primary, true)});
    return answer.Task();
}

base::Task<bool> Answer(base::Task<bool> answer, std::shared_ptr<AskForDownloadTracking> tracking) {
    // Waits for the end without taking the result, so that a lost dialog can be turned into a
    // clearer error. In that case no answer is tracked.
    co_await answer.Ended();
    if (answer.Error()) throw base::InvalidOperationError("The download prompt can't be shown");
    const bool agrees = co_await answer;
    tracking->Answer(agrees);
    co_return agrees;
}

/// Returns the size with a no-break space, so that the unit stays on the same line as the number.
std::string SizeText(std::int64_t bytes) {
    return base::ReplaceAll(downloads::DownloadSize::Format(bytes, 1), " ", "\u00A0");
}

/// Asks whether to download `now` of the `all` bytes that are missing. Returns false if the player
/// wants to exit instead.
base::Task<bool> AskPlayer(std::int64_t all, std::int64_t now,
                           std::shared_ptr<AskForDownloadTracking> tracking) {
    using namespace AskForDownloadStrings;
    auto data = std::make_shared<ui::SimpleDialogData>();
    data->SetTitle(Title);
    // With no close button, no dismissal by a click outside and an empty back handler, the two
    // buttons are the only way to answer.
    data->SetHasCloseButton(false);
    data->ClickBlockerToDismiss = false;
    data->OnBackOverride = [] {};
    tracking->Ask(First);
    // Fills in message and buttons before the overlay is shown, so the dialog never appears empty.
    const auto first =
        Ask(*data, base::CompositeFormat(std::string(Message), SizeText(all), SizeText(now)),
            DeclineButton);
    Screens().ShowOverlay(Dialog, data);
    // Gives up the local reference, as the coroutine would otherwise keep the dialog's data, and
    // with them the pending answer, alive while it waits.
    const std::weak_ptr<ui::SimpleDialogData> dialog = std::exchange(data, nullptr);

    bool agrees = co_await Answer(first, tracking);
    if (agrees) {
        // `Run` compares this value with the app version at the next start and then skips the
        // question. An update changes the version, so the player is asked again.
        engine::Preferences::SetString(ConfirmedVersionKey, engine::Device::Current().AppVersion);
        // Writes at once, so the consent doesn't depend on an orderly end of the app.
        engine::Preferences::Save();
    } else if (const auto open = dialog.lock()) {
        tracking->Ask(Second);
        const auto second = Ask(*open, ConfirmDeclineMeansExitMessage, RedeclineButton);
        agrees = co_await Answer(second, tracking);
    }
    Screens().CloseOverlay(Dialog);
    co_return agrees;
}

}  // namespace

Behaviour_AskForDownload::Behaviour_AskForDownload(
    std::shared_ptr<Behaviour_RunStatusSweep> statusSweep)
    : TrovAsyncBehaviour("Behaviour_AskForDownload"), _statusSweep(std::move(statusSweep)) {}

base::AnyTask Behaviour_AskForDownload::DoTask(GameStateContext&) {
    // Clears the time of an earlier run. The stopwatch is shared, so `InteractiveTime` can read it
    // while `Run` is still going.
    _waitingForRetry->Reset();
    return Run(_statusSweep->Stats(), _waitingForRetry);
}

// Static and given all it needs by value, so the coroutine doesn't touch the behaviour object
// after a suspension.
base::Task<> Behaviour_AskForDownload::Run(Behaviour_RunStatusSweep::SweepStats sweep,
                                           std::shared_ptr<base::Stopwatch> waitingForRetry) {
    auto& info = ZEK::Instance().Root()->MustGetManagerOfType<DownloadInfoManager>();
    // Lives in the coroutine's frame, so the hold ends on each way out, including errors.
    const auto hold = info.Hold();
    const std::string confirmed = engine::Preferences::GetString(ConfirmedVersionKey);
    // Ends the step before a screen is shown or a job is prepared.
    if (confirmed == engine::Device::Current().AppVersion) {
        info.StartAskForDownload(0, 0, "", confirmed)->Skip("already_confirmed");
        co_return;
    }
    const auto screen = std::make_shared<ui::NewDownloadStatusScreenData>();
    screen->ShowTransitionIn = screen->ShowTransitionOut = false;
    // An empty handler keeps the back button from leaving the screen.
    screen->OnBackOverride = [] {};
    Screens().ShowScreen("NewDownloadStatusScreen", screen);
    if (!sweep) {
        info.StartAskForDownload(0, 0, "", confirmed)->Skip("no_stats");
        co_return;
    }

    const auto entry = info.GetDownloadEntry("launch");
    if (!entry) throw base::Exception("Problem generating download job");
    auto& service = *engine::ServiceLocator::Resolve<DownloadGameService>();
    // Shares ownership of the manager, which has to outlast the waits below.
    const auto manager = service.Manager().shared_from_this();
    std::vector<std::string> keys = entry->Keys;
    keys.push_back("DownloadSim");
    const auto job = co_await manager->PrepareDownload("Boot", DownloadPriority::Foreground, keys);
    if (!job) throw base::Exception("Problem generating download job");
    // Must happen before the job starts: `DownloadGameService` takes the entry out when the job
    // begins to download and adds it to the tracking.
    service.SetDownloadEntry(job->InstanceID, *entry);

    const std::int64_t all = sweep->RemainingBytes, now = job->TotalBytes;
    const auto tracking = info.StartAskForDownload(now, all, job->InstanceID, confirmed);
    if (now < MinBytesToAsk) {  // 0 bytes if this version doesn't know the content
        tracking->Skip("too_small");
        // The job has been prepared but not started, and cancelling it keeps it from staying
        // behind. A job of 199,999 bytes ends here, while one of 200,000 leads to the question.
        manager->Cancel(job->InstanceID);
        co_return;
    }
    if (!co_await AskPlayer(all, now, tracking)) {
        manager->Cancel(job->InstanceID);
        NorvuUtils::ExitApplication();
        // Needed even after the request to exit, or the code below would start the cancelled job.
        co_return;
    }
    manager->StartPrepared(job);
    const auto progress = std::make_shared<ui::DownloadProgressBarData>();
    screen->SetDownloadProgressBarData(progress);
    screen->SetIsDownloading(true);
    // Connects the job to the progress bar. It has to stay in scope until the wait below is over.
    const ui::DownloadProgressBarUpdater updater(progress, job);
    co_await DownloadRetries::AwaitSucceeded(manager, job, waitingForRetry);
}

}  // namespace game
