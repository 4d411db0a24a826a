/*
 * Keeps the close button and the button row in step with the dialog's data by registering a
 * callback for each property.
 */
#include "ui/modals/SimpleDialog.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

void SimpleDialog::Bind() {
    auto* const close = Q("dialog-with-close__close-button");
    RegisterPropertyChangeCallback("HasCloseButton", [close](SimpleDialogData& data) {
        SetVisible(close, data.HasCloseButton());
    });
    auto* const row = Q<ButtonFlexRow>("simple-dialog__button-row");
    RegisterPropertyChangeCallback("Buttons", [row](SimpleDialogData& data) {
        if (!row) return;
        // Built anew on each change, so the row gets a new data source instead of an altered one.
        const auto buttons = std::make_shared<ButtonFlexRowData>();
        buttons->SetButtons(data.Buttons());
        row->SetDataSource(buttons);
    });
    DialogWithCloseTemplate::Bind();
}

}  // namespace ui
