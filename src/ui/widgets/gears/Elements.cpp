/*
 * Adds the five element classes of the gear widgets to the registry that the caller passes in.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/gears/GearRow.h"
#include "ui/widgets/gears/GearSlotRow.h"
#include "ui/widgets/gears/GearSocketSlot.h"

namespace ui {

void RegisterGearElements(toolkit::ElementRegistry& registry) {
    registry.Add<GearRow, GearSlot, GearSlotRow, GearSocketSlot, HeroDetailsGearHeader>();
}

}  // namespace ui
