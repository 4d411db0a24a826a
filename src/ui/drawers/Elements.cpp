/*
 * Hands the drawer classes listed below, together with the header, sub-header and footer elements,
 * to a toolkit element registry in a single variadic call. No drawer is created or opened here. A
 * further drawer class has to be named in that call to be registered along with the others.
 */
#include "ui/drawers/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/drawers/SetBonusDrawers.h"
#include "ui/drawers/SideDrawerBuffs.h"
#include "ui/drawers/SideDrawerCustom.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/drawers/SideDrawerHeroInfo.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/drawers/SideDrawerInventoryItemHeader.h"
#include "ui/drawers/SideDrawerInventoryStats.h"
#include "ui/drawers/SideDrawerProfile.h"
#include "ui/drawers/SideDrawerUseConsumable.h"

namespace ui {

void RegisterDrawerElements(toolkit::ElementRegistry& registry) {
    registry.Add<ActiveInactiveSetBonusDrawer, SetBonusInfoDrawer, SideDrawerBase, SideDrawerBuffs,
                 SideDrawerCustom, SideDrawerFooter, SideDrawerFooterModifiers, SideDrawerHeader,
                 SideDrawerHeroInfo, SideDrawerInventoryFilters, SideDrawerInventoryItemHeader,
                 SideDrawerInventoryStats, SideDrawerProfile, SideDrawerSubHeader,
                 SideDrawerUseConsumable>();
}

}  // namespace ui
