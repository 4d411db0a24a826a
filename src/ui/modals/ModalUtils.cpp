/*
 * Offers ready-made questions on top of the "ModalConfirmation" overlay. Each function builds data
 * with `MakeData`, adjusts which buttons and actions there are, and passes it to `Ask`, which
 * opens the dialog. The returned `Question` refers to the data weakly and finds the dialog through
 * it.
 */
#include "ui/modals/ModalUtils.h"

#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"

namespace ui::ModalUtils {
namespace {

using DataPtr = std::shared_ptr<ModalConfirmationScreenData>;

DataPtr MakeData(const std::string& title, const std::string& description,
                 const std::string& confirmText, Action onConfirm) {
    const auto data = std::make_shared<ModalConfirmationScreenData>();
    data->Title = title;
    data->Description = description;
    data->ConfirmButtonText = confirmText;
    data->OnConfirmClicked = std::move(onConfirm);
    data->BlurBackground = true;
    data->IsInSnapshots = false;  // only relevant at this moment
    return data;
}

/// Replaces an empty action, because the dialog only shows buttons that have one.
Action OrNothing(Action action) {
    return action ? std::move(action) : [] {};
}

}  // namespace

bool Question::IsOpen() const {
    const auto data = _data.lock();
    const auto* const screens = ScreenManager::Instance();
    // The data identifies the dialog. If it has expired, or no overlay uses it, the question
    // counts as closed.
    return data && screens && screens->OverlayOf(data);
}

void Question::Close() const {
    // `IsOpen` has just checked the data, the manager and the overlay, so they are used here
    // without further tests.
    if (IsOpen()) ScreenManager::Instance()->OverlayOf(_data.lock())->Close();
}

Question Ask(const DataPtr& data) {
    // Applies to each question, whatever the caller has set in the data.
    data->IgnoreDuplicates = false;
    // During shutdown there is no screen manager, and the question is dropped.
    if (auto* const screens = ScreenManager::Instance()) {
        screens->ShowOverlay("ModalConfirmation", data);
    }
    // If the question was dropped, its `IsOpen` returns false, so callers need no special case.
    return Question(data);
}

Question Confirm(const std::string& title, const std::string& description, Action onConfirm,
                 Action onCancel, const std::string& confirmText) {
    const auto data = MakeData(
        title, description, confirmText.empty() ? std::string(BootStrings::Confirm) : confirmText,
        std::move(onConfirm));
    // May be empty, because the cancel button is added regardless and `Answer` checks the action.
    // An empty `onConfirm`, by contrast, leaves the dialog without its confirm button.
    data->OnCancelClicked = std::move(onCancel);
    return Ask(data);
}

Question Inform(const std::string& title, const std::string& description, Action onConfirm) {
    const auto data =
        MakeData(title, description, BootStrings::OK, OrNothing(std::move(onConfirm)));
    data->IncludeCancelButton = false;
    // There is only one possible answer, so the close and back buttons run `onConfirm` too, and
    // the caller learns of the end whichever way the player takes.
    data->ClosingConfirms = true;
    return Ask(data);
}

Question InformOfUnexpected() {
    return Inform(ErrorStrings::UnexpectedErrorTitle, ErrorStrings::UnexpectedErrorDescription);
}

Question OpponentLeftMatchDialog(const std::string& opponentName, Action onConfirm) {
    const std::string name =
        opponentName.empty() ? std::string(DuelsStrings::OpponentNameFallback) : opponentName;
    const auto data = MakeData(DuelsStrings::LeftMatchTitle,
                               StringUtils::Format(DuelsStrings::LeftMatchDescription, name),
                               CommonStrings::ContinueText, OrNothing(std::move(onConfirm)));
    data->IncludeCloseButton = data->IncludeCancelButton = false;
    // With the close button left out, this concerns the back button, which then does the same as
    // the confirm button.
    data->ClosingConfirms = true;
    return Ask(data);
}

Question Blocker(const std::string& title, const std::string& description) {
    // The empty text and action leave out the confirm button. As the other buttons are switched
    // off below and going back does nothing, the dialog stays until code closes it, for example
    // through the returned `Question`.
    const auto data = MakeData(title, description, "", {});
    data->IncludeCloseButton = data->IncludeCancelButton = false;
    data->OnBackOverride = [] {};
    return Ask(data);
}

}  // namespace ui::ModalUtils
