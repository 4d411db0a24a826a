/*
 * Turns failed downloads into a log entry or a dialog. The handler registered with the error
 * operator sorts the failures by priority: those in the background are only logged, the others
 * open the dialog, which retries the same download when it is hidden.
 */
#include "game/downloads/TrovDownloadErrors.h"

#include "engine/device/Log.h"
#include "game/downloads/DownloadGameService.h"
#include "game/downloads/DownloadStrings.h"
#include "game/operators/ErrorOperator.h"
#include "game/util/NorvuUtils.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/SimpleDialogData.h"

namespace game {

using enum ui::StandardButtonStyle;

namespace {

void OnDownloadFailed(const DownloadFailedException& exception) {
    const downloads::DownloadJobFailure& failure = exception.Failure;
    if (failure.Priority == downloads::DownloadPriority::Background) {
        engine::Log::Warning(
            std::string("[TrovDownloadErrors] Background download failed, no UI shown: ") +
            exception.what());
        return;
    }
    TrovDownloadErrors::OpenDownloadErrorModal(failure.FailureKind, failure.InstanceID);
}

}  // namespace

void TrovDownloadErrors::RegisterHandlers(ErrorOperator& errors) {
    errors.On<DownloadFailedException>(OnDownloadFailed);
}

void TrovDownloadErrors::OpenDownloadErrorModal(const std::string& failureKind,
                                                const std::string& downloadInstanceId) {
    using namespace DownloadErrorStrings;
    const auto data = std::make_shared<ui::SimpleDialogData>();
    // The player can't dismiss the dialog by a click beside it or with a close button, so the way
    // on leads through its buttons.
    data->ClickBlockerToDismiss = false;
    data->SetHasCloseButton(false);
    data->SetTitle(DownloadErrorTitle);
    // Kinds other than "network" and "storage" get the general text.
    data->SetMessage(failureKind == "network"   ? NetworkDescription
                     : failureKind == "storage" ? StorageDescription
                                                : GenericDescription);

    ui::StandardButtons buttons;
    const auto add = [&](const ui::Text& label, ui::StandardButtonStyle style, auto action) {
        buttons.push_back(std::make_shared<ui::StandardButtonData>(
            label, style, [action](ui::BaseButtonData&) { action(); }));
    };
    // Full storage needs action outside the game, so this kind gets three buttons: settings, exit
    // and retry. The others get just retry.
    if (failureKind == "storage") {
        add(StorageSettingsButton, Secondary, NorvuUtils::GoToDeviceStorageSettings);
        add(ExitAppButton, Tertiary, NorvuUtils::ExitApplication);
    }
    // Retry only when the dialog is closed. Otherwise the next failure, which may follow at once,
    // wouldn't be shown.
    data->HideCallback = [downloadInstanceId] {
        // The manager is looked up when the dialog closes, as it may be gone by then. The ID was
        // copied because the callback outlives this call.
        if (auto* const manager = downloads::DownloadManager::Current()) {
            manager->Retry(downloadInstanceId);
        }
    };
    // This button merely closes the dialog. The retry itself follows from `HideCallback`.
    add(RetryButton, Primary, [] {
        if (auto* const screens = ui::ScreenManager::Instance()) {
            screens->CloseOverlay("SimpleDialog");
        }
    });
    data->SetButtons(std::move(buttons));
    if (auto* const screens = ui::ScreenManager::Instance()) {
        screens->ShowOverlay("SimpleDialog", data);
    }
}

}  // namespace game
