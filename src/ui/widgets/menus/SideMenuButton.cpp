/*
 * Builds a column of buttons, keeps one highlighted and reports presses by position. A press
 * highlights the item, then calls the menu's callback and last the item's own. Each item writes
 * its data into its parts and follows a count for its badge. Setting the entries rebuilds the
 * column and repeats the stored initial selection.
 */
#include "ui/widgets/menus/SideMenuButton.h"

#include "toolkit/controls/Label.h"
#include "toolkit/controls/ScrollView.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

void SideMenuButtonItem::SetData(SideMenuButtonItemData data) {
    _data = std::move(data);
    UpdateElement();
}

void SideMenuButtonItem::UpdateElement() {
    AnimatedButtonBase::UpdateElement();
    // Data with neither icon nor label leaves all parts, including the badge, as they are.
    if (_data.Icon.empty() && _data.Label.empty()) return;
    auto* const icon = Q<TrovImage>("smb-icon");
    if (icon && !_data.Icon.empty()) icon->SetImage(_data.Icon);
    WriteText(*this, "smb-label", _data.Label);
    auto* const badge = TryQFromInstance<NotificationBadge>(*this, "smb-notification-badge");
    // Ended before either return below, since the old subscription writes to the badge found last
    // time.
    _counts.End();
    if (!badge) return;
    badge->SetBadgeType(_data.BadgeType);
    if (!_data.NotificationSubject) return;
    // A count of 3 shows the badge with 3, and a count of 0 hides it.
    _counts = _data.NotificationSubject->Subscribe([badge](int count) {
        badge->SetCount(count);
        badge->SetVisible(count > 0);
    });
}

void SideMenuButtonItem::Select() {
    if (const auto callback = _data.Callback) callback();
}

void SideMenuButtonItem::DeclareAttributes(toolkit::Attributes& attributes) const {
    AnimatedButtonBase::DeclareAttributes(attributes);
    attributes.Add("highlighted", &SideMenuButtonItem::SetHighlight);
}

toolkit::Element& SideMenuButton::Holder() {
    auto* const view = Q<toolkit::ScrollView>();
    return view ? view->ContentContainer() : ContentContainer();
}

void SideMenuButton::SetData(const std::vector<SideMenuButtonItemData>& entries) {
    Holder().Clear();
    _items.clear();
    for (const SideMenuButtonItemData& entry : entries) AddMenuItem(entry);
    // The index is 0 unless it was set, so the first item's callback usually runs within this
    // call. Presses don't change the stored index.
    SetInitialHighlightIndex(_initialIndex);
}

void SideMenuButton::AddMenuItem(const SideMenuButtonItemData& entry) {
    // Any other value, even an empty one, falls back to "SideMenuButtonItem".
    const char* const key =
        entry.ItemVTA == "SideMenuIconButtonItem" ? "SideMenuIconButtonItem" : "SideMenuButtonItem";
    Element& instance = AddInstance(Holder(), key);
    if (!_items.empty()) instance.InlineStyle().SetMarginTop(toolkit::Length(8));
    auto& item = MustQ<SideMenuButtonItem>(instance);
    item.SetName("side-menu-button-item__" + entry.Id);
    item.SetData(entry);
    item.SetCallback([this, &item, index = static_cast<int>(_items.size())] {
        // The callbacks may rebuild or drop the menu, and `item` is still needed for the last
        // call.
        const auto holdMenu = shared_from_this(), holdItem = item.shared_from_this();
        HighlightMenuItem(item);
        if (const auto callback = MenuSelectionCallback) callback(index);
        item.Select();
    });
    _items.push_back(std::static_pointer_cast<SideMenuButtonItem>(item.shared_from_this()));
}

void SideMenuButton::SetInitialHighlightIndex(int index) {
    // Stored before the range check, so it can be set ahead of the entries; `SetData` then applies
    // it.
    _initialIndex = index;
    if (index < 0 || index >= std::ssize(_items)) return;
    // A shared copy, because the item's callback may empty `_items`.
    const auto item = _items[index];
    HighlightMenuItem(*item);
    item->Select();
}

void SideMenuButton::HighlightMenuItem(SideMenuButtonItem& item) {
    if (_highlighted) _highlighted->SetHighlight(false);
    _highlighted = std::static_pointer_cast<SideMenuButtonItem>(item.shared_from_this());
    item.SetHighlight(true);
}

}  // namespace ui
