#pragma once

#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/modals/SimpleDialogData.h"

namespace ui {

/// A dialog with a message and buttons, which are in the `ButtonFlexRow`
/// "simple-dialog__button-row".
class SimpleDialog : public DialogWithCloseTemplate<SimpleDialogData> {
protected:
    void Bind() override;
};

}  // namespace ui
