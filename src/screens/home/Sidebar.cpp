/*
 * Fills a fixed set of sidebar buttons from a list of navigation entries. A press highlights its
 * entry, follows the entry's link if it has one, and then emits the entry to subscribers. Each
 * button keeps its own click subscription or, for a locked entry, a tooltip, and both are replaced
 * whenever new data arrives.
 */
#include "screens/home/Sidebar.h"

#include "engagement/links/LinkRoutingManager.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/NotificationBadge.h"

namespace ui {

void SidebarButton::SetSideNav(engagement::SideNavPtr sideNav, std::function<void()> pressed) {
    _sideNav = std::move(sideNav);
    // Cleared before the early returns below, so an empty or locked slot does not keep the
    // previous entry's handler or tooltip.
    _clicks.End();
    _tooltip = nullptr;
    SetVisible(this, _sideNav != nullptr);
    if (!_sideNav) return;
    if (auto* const label = Q<toolkit::Label>()) label->SetText(_sideNav->Label());
    ReplaceClass(Q("icon"), _iconClass, _sideNav->Icon());
    auto* const button = Q<toolkit::Button>("button");
    if (!button) return;
    if (!_sideNav->IsLocked()) {
        _clicks = button->OnClicked(std::move(pressed));
        return;
    }
    const auto why = std::make_shared<TrovTooltipData>();
    why->Title = _sideNav->LockedTitle();
    why->Description = _sideNav->LockedDescription();
    why->Position = UIPosition::Right;
    _tooltip = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(
        *button, "sidebar_" + _sideNav->Label(), why);
}

void SidebarButton::SetHighlighted(bool highlighted) {
    EnableClass("sidebar-button--active", highlighted);
    EnableClass("sidebar-button--inactive", !highlighted);
}

void SidebarButton::SetNotificationStatus(bool isNew) {
    if (auto* const badge = Q<NotificationBadge>()) badge->SetVisible(isNew);
}

void Sidebar::SetSideBarData(const std::vector<engagement::SideNavPtr>& sideNavs,
                             bool transparentBackground, int defaultIndex) {
    EnableClass("sidebar--transparent", transparentBackground);
    int index = 0;
    for (auto* const button : All<SidebarButton>()) {
        // With three entries and five buttons, indices 3 and 4 yield null and those buttons are
        // hidden; surplus entries are left out.
        const auto sideNav = index < std::ssize(sideNavs) ? sideNavs[index] : nullptr;
        button->SetHighlighted(index++ == defaultIndex);
        button->SetSideNav(sideNav, [this, sideNav] {
            // Keeps the sidebar alive to the end of the handler, as following the link may release
            // it before `_clicked` is used.
            const auto hold = shared_from_this();
            HighlightButtonOverride(sideNav->ID());
            if (const std::string& link = sideNav->CallToAction(); !link.empty()) {
                engagement::LinkRoutingManager::Instance().ProcessURL(link);
            }
            _clicked.OnNext(sideNav);
        });
    }
}

void Sidebar::HighlightButtonOverride(const std::string& id) {
    for (auto* const button : All<SidebarButton>()) {
        button->SetHighlighted(button->SideNav() && button->SideNav()->ID() == id);
    }
}

}  // namespace ui
