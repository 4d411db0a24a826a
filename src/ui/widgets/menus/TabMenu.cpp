/*
 * Builds a row of tabs from a list of data and slides a highlight to the selected one. A press on
 * a tab first moves the selection and then runs the callback from the tab's data. The selected
 * tab's geometry events keep the highlight in place while the layout changes. Each tab also
 * follows an optional count, which drives its badge.
 */
#include "ui/widgets/menus/TabMenu.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/NotificationBadge.h"

namespace ui {

namespace {

constexpr const char* Label = "tab-menu-item-label";
constexpr PressLook Look{.Top = Label, .DownSound = AudioEvents::Select};

}  // namespace

TabMenuItem::TabMenuItem() : ButtonOfParts("button", Look) {}

// The setters store their values, and this writes them again once the parts exist, so a label or
// badge set earlier isn't lost.
void TabMenuItem::Bind() {
    ButtonOfParts::Bind();
    SetTabLabel(_data.Label);
    SetShowBadge(_showBadge);
}

void TabMenuItem::SetData(TabMenuItemData data) {
    _data = std::move(data);
    SetTabLabel(_data.Label);
    // Ends the old subscription even if the new data has no subject; otherwise the previous counts
    // would still change the badge.
    _counts.End();
    if (!_data.NotificationSubject) return;
    _counts = _data.NotificationSubject->Subscribe([this](int count) {
        if (auto* const badge = Q<NotificationBadge>()) badge->SetCount(count);
        // A count of 0 hides the badge, and a count of 3 shows it.
        SetShowBadge(count > 0);
    });
}

void TabMenuItem::SetIsSelected(bool selected) {
    EnableClass("tab-menu-item--selected", _isSelected = selected);
}

void TabMenuItem::SetTabLabel(const std::string& id) {
    _data.Label = id;
    WriteText(*this, Label, StringsBase::GetString(id));
}

void TabMenuItem::SetShowBadge(bool show) {
    _showBadge = show;
    if (auto* const badge = Q<NotificationBadge>()) badge->SetVisible(show);
}

void TabMenuItem::DeclareAttributes(toolkit::Attributes& attributes) const {
    ButtonOfParts::DeclareAttributes(attributes);
    attributes.Add("is-selected", &TabMenuItem::SetIsSelected);
    attributes.Add("is-enabled", &TabMenuItem::SetIsEnabled);
    attributes.Add("tab-label", &TabMenuItem::SetTabLabel);
    attributes.Add("show-badge", &TabMenuItem::SetShowBadge);
}

void TabMenu::SetData(const std::vector<TabMenuItemData>& items) {
    Element* const holder = Q("menu-holder");
    if (!holder) return;
    holder->Clear();
    for (const TabMenuItemData& data : items) {
        Element& instance = AddInstance(*holder, "TabMenuItem");
        // The new instance is already among the children: the first tab gives 1 > 1, which is
        // false, and the second gives 2 > 1.
        instance.EnableClass("tab-menu-item--not-first", holder->ChildCount() > 1);
        auto& item = MustQ<TabMenuItem>(instance);
        item.SetData(data);
        item.ButtonCallback = [this, &item] {
            // The callback may replace the tabs or drop the menu. Holding the menu and copying the
            // callback keep both alive until the call returns.
            const auto hold = shared_from_this();
            const auto callback = item.GetData().Callback;
            HighlightMenuItem(item);
            if (callback) callback();
        };
    }
    // The tabs are new elements without a selection, so the stored index is applied again. With
    // the default of -1 no tab is selected.
    SetInitialHighlightIndex(_initial);
}

// Returns null for an index outside the tabs, so callers may pass one before the tabs exist.
TabMenuItem* TabMenu::ItemAt(int index) {
    const auto items = All<TabMenuItem>();
    return index >= 0 && index < std::ssize(items) ? items[index] : nullptr;
}

void TabMenu::SetInitialHighlightIndex(int index) {
    _initial = index;
    if (auto* const item = ItemAt(index)) HighlightMenuItem(*item);
}

void TabMenu::SetMenuItemBadge(int index, bool visible) {
    if (auto* const item = ItemAt(index)) item->SetShowBadge(visible);
}

void TabMenu::HighlightMenuItem(TabMenuItem& item) {
    for (auto* const other : All<TabMenuItem>()) other->SetIsSelected(other == &item);
    // The position is read from the parent of the item, which lies in the row. Assigning `_layout`
    // below replaces the subscription to the previously selected tab.
    Element& tab = *item.Parent();
    // The tab may not have been laid out yet, and it moves when its neighbors change.
    _layout = tab.On<toolkit::GeometryEvent>([this, &tab](auto&) { SlideHighlight(tab); });
    // A tab that is already laid out may not send another geometry event, so the highlight also
    // starts at once.
    SlideHighlight(tab);
}

void TabMenu::SlideHighlight(const Element& tab) {
    Element* const highlight = Q("highlight");
    const float width = tab.Layout().width, left = tab.Layout().x;
    // Before the first layout the width is NaN. The geometry event calls this again when there are
    // numbers.
    if (!highlight || std::isnan(width)) return;
    const auto slide = _sliding.Begin();
    // Both tweens start at time 0, so the highlight moves and resizes together: from x 0 and width
    // 100 to x 100 and width 140, for example.
    slide->Insert(0, MarbolenTween::Width(*highlight, width, 0.25f));
    slide->Insert(0, MarbolenTween::Left(*highlight, left, 0.25f));
}

void TabMenu::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("is-flipped", &TabMenu::SetIsFlipped);
}

}  // namespace ui
