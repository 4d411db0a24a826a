/*
 * Builds a modal from data supplied by its opener: texts, optional custom content and a row of
 * buttons. CreateConfirmationModalData prepares the data for a choice between two buttons, and
 * OnInit puts the data into the parts of the layout. Container, close button and button row are
 * skipped if the layout lacks them.
 */
#include "ui/modals/TrovBasicModal.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/ModalCloseButton.h"

namespace ui {

std::shared_ptr<TrovBasicModalScreenData> TrovBasicModalScreenData::CreateConfirmationModalData(
    Action onConfirm, Action onCancel, const std::string& title, const std::string& description,
    const std::string& confirmText, const std::string& cancelText) {
    const auto orUsual = [](const std::string& text, const Text& usual) {
        return text.empty() ? std::string(usual) : text;
    };
    // The order matters: cancel comes out on the left and confirm on the right.
    const auto data = std::make_shared<TrovBasicModalScreenData>(std::vector<StandardButtonConfig>{
        {StandardButtonStyle::Secondary, orUsual(cancelText, CommonStrings::CancelText),
         std::move(onCancel), std::nullopt},
        {StandardButtonStyle::Primary, orUsual(confirmText, CommonStrings::ContinueText),
         std::move(onConfirm), std::nullopt}});
    data->Title = title;
    data->TopDescription = description;
    return data;
}

void TrovBasicModal::OnInit() {
    ShowText(*this, "title", StringsBase::GetString(Data()->Title));
    ShowText(*this, "top-description", StringsBase::GetString(Data()->TopDescription));
    ShowText(*this, "bottom-description", StringsBase::GetString(Data()->BottomDescription));
    if (auto* const close = Q<ModalCloseButton>()) {
        close->ButtonCallback = [this] { Close(); };
        Data()->ShowModalCloseButton ? close->Show() : close->Hide(true);
    }
    if (Element* const content = Q("container")) {
        // Clearing first means that another run replaces the content instead of adding to it.
        content->Clear();
        if (Data()->ContentDelegate) Data()->ContentDelegate(*content, Subs);
    }
    auto* const buttons = Q<StandardButtonRow>();
    if (!buttons) return;
    buttons->ClearButtons();
    // Each config is copied, because the list is const and the callback is moved into the wrapper
    // below.
    for (StandardButtonConfig config : Data()->ButtonDataList) {
        config.Callback = [this, action = std::move(config.Callback)](BaseButtonData& button) {
            const auto self = shared_from_this();  // the action may remove the modal
            // A button without a callback just closes the modal.
            if (action) action(button);
            Close();
        };
        buttons->AddButton(config);
    }
    SetVisible(buttons, !Data()->ButtonDataList.empty());
}

}  // namespace ui
