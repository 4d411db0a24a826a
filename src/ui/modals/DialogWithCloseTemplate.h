#pragma once

#include "toolkit/controls/Button.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace detail {
/// Hides the dialog's root until the data arrives. Returns the close button, or null.
toolkit::Button* BindDialog(ScreenBase& dialog);
void RevealDialog(toolkit::Element& dialog, bool hasData);
}  // namespace detail

/// Base class of overlays that are animated by their style sheet: the element "dialog__root"
/// appears by a transition from the class "dialog--init-hidden". The button
/// "dialog-with-close__close-button" closes the overlay.
template <class T, class Option = int>
class DialogWithCloseTemplate : public ScreenWithEditorConfigSwitch<T, Option> {
protected:
    void Bind() override {
        if (auto* const close = detail::BindDialog(*this)) {
            this->AddSubscription(close->OnClicked(WithClickSound([this] { OnDialogClose(); })));
        }
    }
    bool OnDataSourceChanged(T* data) override {
        detail::RevealDialog(*this, data != nullptr);
        return true;
    }
    virtual void OnDialogClose() { this->Close(); }
};

/// The same for dialogs that close by themselves and have no close button.
template <class T, class Option = int>
using DialogTemplate = DialogWithCloseTemplate<T, Option>;

}  // namespace ui
