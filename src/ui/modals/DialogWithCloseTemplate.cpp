/*
 * Supplies the parts of the dialog template that don't depend on its type parameters: hiding the
 * root, finding the close button and starting the transition.
 */
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui::detail {

namespace {
constexpr const char *RootName = "dialog__root", *HiddenClass = "dialog--init-hidden";
}

toolkit::Button* BindDialog(ScreenBase& dialog) {
    dialog.AddClass("modal-root");
    dialog.SetPicking(toolkit::Picking::Ignore);
    if (auto* const root = dialog.Q(RootName)) root->AddClass(HiddenClass);
    return dialog.Q<toolkit::Button>("dialog-with-close__close-button");
}

void RevealDialog(toolkit::Element& dialog, bool hasData) {
    auto* const root = dialog.Q(RootName);
    if (!root) return;
    root->AddClass(HiddenClass);
    // The class is removed later and not at once, so that the hidden style can take effect first
    // and the transition has a state to start from. Without data the root stays hidden.
    if (hasData) root->Schedule([root](auto) { root->RemoveClass(HiddenClass); });
}

}  // namespace ui::detail
