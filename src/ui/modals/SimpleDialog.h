#pragma once

#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/modals/SimpleDialogData.h"

namespace ui {

/// Its parts are a `ButtonFlexRow` "simple-dialog__button-row" and those of its base.
class SimpleDialog : public DialogWithCloseTemplate<SimpleDialogData> {
protected:
    void Bind() override;
};

}  // namespace ui
