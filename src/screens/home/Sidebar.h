#pragma once

#include "engagement/home/HomeLayout.h"
#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/foundation/tween/StillElement.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// An entry of the `Sidebar`: the element "icon", a label, a `NotificationBadge` and the button
/// "button" over them.
class SidebarButton : public StillElement {
public:
    /// A locked one tells why; others call back when they are pressed.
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

/// Entries of the home layout below each other, in as many `SidebarButton`s as its document has.
class Sidebar : public StillElement {
public:
    void SetSideBarData(const std::vector<engagement::SideNavPtr>& sideNavs,
                        bool transparentBackground = false, int defaultIndex = 0);
    /// The entry with that id, or none.
    void HighlightButtonOverride(const std::string& id);
    /// After its link has been followed.
    base::Observable<engagement::SideNavPtr> SideBarButtonClickedEvent() const { return _clicked; }

private:
    base::Subject<engagement::SideNavPtr> _clicked;
};

}  // namespace ui
