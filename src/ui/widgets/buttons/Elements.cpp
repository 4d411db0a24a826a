#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

void RegisterButtonElements(toolkit::ElementRegistry& registry) {
    registry.Add<Button, ButtonFlexRow, InfoButton, ModalCloseButton, StandardButton,
                 StandardButtonRow, StandardButtonWithCost, StandardButtonWithInnerIcon>();
}

}  // namespace ui
