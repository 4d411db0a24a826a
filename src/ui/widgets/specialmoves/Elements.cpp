/*
 * Registers the special move widgets with the element registry in one call, so that layout
 * documents can create them.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"
#include "ui/widgets/specialmoves/SpecialMoveCards.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"

namespace ui {

void RegisterSpecialMoveElements(toolkit::ElementRegistry& registry) {
    // Each type needs its full definition here, which is why the headers of the widgets are
    // included above.
    registry.Add<EquippedBy, SpecialEffectComponent, SpecialMoveBind, SpecialMoveButton,
                 SpecialMoveCard, SpecialMoveDetails, SpecialMoveDetailsPanel, SpecialMoveElement,
                 SpecialMoveGrid, SpecialMoveItem, SpecialMoveLevelListItem,
                 SpecialMovePreviewButton, SpecialMoveSlot, SpecialMoveWithLevelElement>();
}

}  // namespace ui
