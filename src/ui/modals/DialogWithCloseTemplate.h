#pragma once

#include "toolkit/controls/Button.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

namespace detail {
/// Hides the dialog's root until its data is there, and finds its close button.
toolkit::Button* BindDialog(ScreenBase& dialog);
void RevealDialog(toolkit::Element& dialog, bool hasData);
}  // namespace detail

/// The base of overlays whose look is all in the style sheet: the part "dialog__root" comes in by a
/// transition from the class "dialog--init-hidden". "dialog-with-close__close-button" closes it.
template <class T, class Option = int>
class DialogWithCloseTemplate : public ScreenWithEditorConfigSwitch<T, Option> {
protected:
    void Bind() override {
        if (auto* const close = detail::BindDialog(*this)) {
            this->AddSubscription(close->OnClicked([this] { OnDialogClose(); }));
        }
    }
    bool OnDataSourceChanged(T* data) override {
        detail::RevealDialog(*this, data != nullptr);
        return true;
    }
    virtual void OnDialogClose() { this->Close(); }
};

/// One that closes by itself: its document has no such button.
template <class T, class Option = int>
using DialogTemplate = DialogWithCloseTemplate<T, Option>;

}  // namespace ui
