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
    data->IgnoreDuplicates = false;
    data->BlurBackground = true;
    data->IsInSnapshots = false;  // it is about that moment
    return data;
}

/// What fails while the program ends is told nobody.
void Show(const DataPtr& data, const OverlayOptions& options = {}) {
    if (auto* const screens = ScreenManager::Instance()) {
        screens->ShowOverlay("ModalConfirmation", data, options);
    }
}

/// A button needs something to do.
Action OrNothing(Action action) {
    return action ? std::move(action) : [] {};
}

}  // namespace

void Confirm(const std::string& title, const std::string& description, Action onConfirm,
             Action onCancel, const std::string& confirmText) {
    const auto data = MakeData(
        title, description, confirmText.empty() ? std::string(BootStrings::Confirm) : confirmText,
        std::move(onConfirm));
    data->OnCancelClicked = std::move(onCancel);
    Show(data);
}

void Inform(const std::string& title, const std::string& description, Action onConfirm) {
    const auto data =
        MakeData(title, description, BootStrings::OK, OrNothing(std::move(onConfirm)));
    data->IncludeCancelButton = false;
    data->ClosingConfirms = true;
    Show(data);
}

void InformOfUnexpected() {
    Inform(ErrorStrings::UnexpectedErrorTitle, ErrorStrings::UnexpectedErrorDescription);
}

void OpponentLeftMatchDialog(const std::string& opponentName, Action onConfirm) {
    const std::string name =
        opponentName.empty() ? std::string(DuelsStrings::OpponentNameFallback) : opponentName;
    const auto data = MakeData(DuelsStrings::LeftMatchTitle,
                               StringUtils::Format(DuelsStrings::LeftMatchDescription, name),
                               CommonStrings::ContinueText, OrNothing(std::move(onConfirm)));
    data->IncludeCloseButton = data->IncludeCancelButton = false;
    data->ClosingConfirms = true;
    Show(data);
}

Action Blocker(const std::string& title, const std::string& description) {
    const auto data = MakeData(title, description, "", {});
    data->IncludeCloseButton = data->IncludeCancelButton = false;
    data->OnBackOverride = [] {};
    Show(data, {.IsSystemMessage = true});
    return [data, isClosed = std::make_shared<bool>(false)] {
        ScreenManager* const screens = ScreenManager::Instance();
        if (!screens || std::exchange(*isClosed, true)) return;
        for (const auto& overlay : screens->OverlayScreens()) {
            if (overlay->GetData() != data) continue;
            return overlay->Hide(
                [overlay] {
                    if (ScreenManager* const open = ScreenManager::Instance()) {
                        open->RemoveOverlay(*overlay);
                    }
                },
                ScreenDirection::Backward);
        }
    };
}

}  // namespace ui::ModalUtils
