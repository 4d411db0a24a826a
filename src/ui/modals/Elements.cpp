#include "ui/modals/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/modals/ModalBase.h"
#include "ui/modals/ModalConfirmation.h"
#include "ui/modals/SimpleDialog.h"

namespace ui {

void RegisterModalElements(toolkit::ElementRegistry& registry) {
    registry.Add<ModalBase, ModalConfirmation, SimpleDialog>();
}

}  // namespace ui
