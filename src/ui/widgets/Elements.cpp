#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/Cost.h"
#include "ui/widgets/CostsRow.h"
#include "ui/widgets/InfoButton.h"
#include "ui/widgets/ModalCloseButton.h"
#include "ui/widgets/SimpleProgressBar.h"
#include "ui/widgets/StandardButtonRow.h"
#include "ui/widgets/TrovToggle.h"

namespace ui {

void RegisterWidgetElements(toolkit::ElementRegistry& registry) {
    registry.Add<Button, ButtonFlexRow, Cost, CostsRow, InfoButton, ModalCloseButton,
                 SimpleProgressBar, StandardButton, StandardButtonRow, StandardButtonWithCost,
                 StandardButtonWithInnerIcon, TrovBasicTooltip, TrovToggle>();
}

}  // namespace ui
