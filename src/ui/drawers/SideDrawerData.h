#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/screens/ScreenData.h"
#include "ui/widgets/menus/SideDrawerTabs.h"

namespace ui {

struct SideDrawerBaseData : ScreenData {
    SideDrawerBaseData() = default;
    explicit SideDrawerBaseData(UIPosition side, bool withHeader = false, bool withFooter = false)
        : Side(side), ShowHeader(withHeader), ShowFooter(withFooter) {}

    UIPosition Side = UIPosition::Left;
    bool ShowHeader = false, ShowFooter = false, ShowTray = false;
    std::string Title, Subtitle;  ///< texts or text ids
    std::string Description;      ///< for derived drawers; the frame doesn't show it
    SideDrawerStyle Style = SideDrawerStyle::Light;
};

/// A part of a drawer's body, with the icon of the tab that scrolls to it.
struct SideDrawerTabSection {
    std::string TabIcon;
    toolkit::ElementPtr DrawerSection;
};

}  // namespace ui
