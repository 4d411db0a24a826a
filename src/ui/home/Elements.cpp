/*
 * Registers the element types of the home screens, with their navigation and resource bars, in one
 * call on the given registry.
 */
#include "ui/home/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/home/HomeMenuScreen.h"
#include "ui/home/HomePanelsScreen.h"
#include "ui/home/HomeScreenPanelBase.h"
#include "ui/home/ResourceBar.h"
#include "ui/home/SettingsBackNav.h"
#include "ui/home/Sidebar.h"
#include "ui/home/TopNav.h"
#include "ui/home/TrovHeader.h"

namespace ui {

void RegisterHomeElements(toolkit::ElementRegistry& registry) {
    // `ResourceItem` and `SidebarButton` have no header of their own name; the headers included
    // above bring them.
    registry.Add<HomeMenuScreen, HomePanelsScreen, HomeScreenPanelBase, ResourceBar, ResourceItem,
                 SettingsBackNav, Sidebar, SidebarButton, TopNav, TrovHeader>();
}

}  // namespace ui
