#pragma once

#include "engagement/home/HomeLayout.h"
#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/foundation/tween/StillElement.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// An entry of the `Sidebar`. Its document contains the element "icon", a label, a
/// `NotificationBadge`, and the button "button" on top of them.
class SidebarButton : public StillElement {
public:
    /// Shows the entry, or hides the button if `sideNav` is null. `pressed` is called on a press. A
    /// locked entry shows a tooltip with the reason instead.
    void SetSideNav(engagement::SideNavPtr sideNav, std::function<void()> pressed);
    const engagement::SideNavPtr& SideNav() const { return _sideNav; }
    void SetHighlighted(bool highlighted);
    void SetNotificationStatus(bool isNew);

private:
    engagement::SideNavPtr _sideNav;
    std::string _iconClass;
    base::Subscription _clicks;
    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _tooltip;
};

/// A column of entries from the home layout. Shows as many as its document has `SidebarButton`s.
class Sidebar : public StillElement {
public:
    void SetSideBarData(const std::vector<engagement::SideNavPtr>& sideNavs,
                        bool transparentBackground = false, int defaultIndex = 0);
    /// Highlights the entry with that ID, or none if there is no such entry.
    void HighlightButtonOverride(const std::string& id);
    /// Emits the entry that was pressed, after its link has been followed.
    base::Observable<engagement::SideNavPtr> SideBarButtonClickedEvent() const { return _clicked; }

private:
    base::Subject<engagement::SideNavPtr> _clicked;
};

}  // namespace ui
