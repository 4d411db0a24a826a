#include "ui/drawers/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/drawers/SideDrawerHeader.h"

namespace ui {

void RegisterDrawerElements(toolkit::ElementRegistry& registry) {
    registry.Add<SideDrawerBase, SideDrawerFooter, SideDrawerFooterModifiers, SideDrawerHeader>();
}

}  // namespace ui
