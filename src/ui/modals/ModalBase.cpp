/*
 * Prepares the parts of a modal for each showing, and links its closing animation to its removal
 * from the screen. `OnInit` looks up the buttons and writes the texts of the data. It has to run
 * before `ShowSequence`, which passes the close button found there to the animation. If there is a
 * callback, `HideSequence` calls it first and `OnCloseAnimationComplete` after it.
 */
#include "ui/modals/ModalBase.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalAnimation.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

void ModalBase::OnInit() {
    Buttons = Q<StandardButtonRow>();
    if (Buttons) Buttons->ClearButtons();  // left from the last time that it was shown
    ButtonClose = Q<ModalCloseButton>();
    if (ButtonClose) {
        ButtonClose->ButtonCallback = [this] { Close(); };
        // `ModalAnimation::Show` makes it appear again, 0.25 s after the opening begins.
        ButtonClose->Hide(true);
    }
    if (auto* const info = TryQFromInstance<InfoButton>(*this, "modal-base__info-button")) {
        info->SetStyle(InfoButton::ButtonStyle::REGULAR);
        // Hidden again for each showing, so `SetTooltipData` has to be called after this method to
        // have an effect.
        ui::Hide(info);
    }
    CloseOnBlockingScrimClick = false;
    SetTitle(Data()->Title);
    SetDescription(Data()->Description);
}

void ModalBase::SetTitle(const std::string& title) {
    // Keeps the argument as it came, so `Title` returns a text id and not the text that is
    // displayed.
    _title = title;
    WriteText(*this, "modal-base__title", StringsBase::GetString(title));
}

void ModalBase::SetDescription(const std::string& description) {
    _description = description;
    EnableClass("modal-base--no-description", description.empty());
    WriteText(*this, "modal-base__description", StringsBase::GetString(description));
}

void ModalBase::SetTooltipData(const std::string& tooltipId, const std::string& title,
                               const std::string& description, UIPosition position) {
    auto* const info = TryQFromInstance<InfoButton>(*this, "modal-base__info-button");
    if (!info) return;
    ui::Show(info);
    info->SetTooltipData(tooltipId, title, description, position);
}

std::shared_ptr<engine::Sequence> ModalBase::ShowSequence(Callback done, Direction) {
    return ModalAnimation::Show(_animShowHide, *this, ButtonClose, std::move(done));
}

std::shared_ptr<engine::Sequence> ModalBase::HideSequence(Callback done, Direction) {
    Callback ending;
    if (done) {
        // The modal is held weakly while the animation runs, and locked before `done`, which may
        // release the last other reference to it. If the modal is already gone, `done` is called
        // all the same.
        ending = [self = weak_from_this(), done = std::move(done)] {
            const auto modal = self.lock();
            done();
            if (modal) static_cast<ModalBase&>(*modal).OnCloseAnimationComplete();
        };
    }
    return ModalAnimation::Hide(_animShowHide, *this, std::move(ending));
}

void ModalBase::OnCloseAnimationComplete() {
    auto* const screens = ScreenManager::Instance();
    // `done` has already run and may have taken the modal out of its panel, in which case there is
    // nothing left to remove.
    if (screens && GetPanel()) screens->RemoveOverlay(*this);
}

void ModalBase::DeclareAttributes(toolkit::Attributes& attributes) const {
    Screen::DeclareAttributes(attributes);
    attributes.Add("title", &ModalBase::SetTitle);
    attributes.Add("description", &ModalBase::SetDescription);
}

}  // namespace ui
