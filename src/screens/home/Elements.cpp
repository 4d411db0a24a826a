/*
 * Registers the element classes of the home screens with the toolkit's registry in one call.
 * SidebarButton has no include of its own here; it comes with one of the headers above.
 */
#include "screens/home/Elements.h"

#include "screens/home/HomeMenuScreen.h"
#include "screens/home/HomePanelsScreen.h"
#include "screens/home/HomeScreenPanelBase.h"
#include "screens/home/SettingsBackNav.h"
#include "screens/home/Sidebar.h"
#include "screens/home/TopNav.h"
#include "screens/home/TrovHeader.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterHomeElements(toolkit::ElementRegistry& registry) {
    registry.Add<HomeMenuScreen, HomePanelsScreen, HomeScreenPanelBase, SettingsBackNav, Sidebar,
                 SidebarButton, TopNav, TrovHeader>();
}

}  // namespace ui
