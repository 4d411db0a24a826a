/*
 * Adds the elements of the menus to the registry, so that documents can create them by name. A
 * widget that isn't in this list has to be registered separately before a document uses it, as
 * MenusTest does with SlidingPanel.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/menus/ContextMenu.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "ui/widgets/menus/Paging.h"
#include "ui/widgets/menus/SideDrawerTabs.h"
#include "ui/widgets/menus/SideMenu.h"
#include "ui/widgets/menus/SideMenuButton.h"
#include "ui/widgets/menus/SubScreen.h"
#include "ui/widgets/menus/TabMenu.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {

void RegisterMenuElements(toolkit::ElementRegistry& registry) {
    registry.Add<ContextMenu, ContextMenuButtonItem, FetchedContent, PageArrows, PageMeter,
                 SideDrawerTab, SideDrawerTabs, SideMenu, SideMenuButton, SideMenuButtonItem,
                 SideMenuContent, SideMenuItem, SubScreen, TabMenu, TabMenuItem, TabView>();
}

}  // namespace ui
