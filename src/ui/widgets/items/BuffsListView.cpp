/*
 * Fills a list with the icons of the first buffs and writes how many more there are. The overload
 * for buff data sets the visibility and cuts the list at the cap, then passes keys and remainder
 * to the other overload. That one replaces the icons it added before.
 */
#include "ui/widgets/items/BuffsListView.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

void BuffsListView::SetModifiersContent(const std::vector<BuffItemData>& buffs, int visibleItemCap,
                                        bool hideWhenEmpty) {
    SetVisible(this, !buffs.empty() || !hideWhenEmpty);
    // With 5 buffs and a cap of 3, three icons are shown and the label reads "+2"; with 2 buffs
    // nothing is left over and the extra part is hidden.
    const size_t shown = std::min(buffs.size(), static_cast<size_t>(visibleItemCap));
    std::vector<std::string> icons;
    for (size_t i = 0; i < shown; ++i) icons.push_back(buffs[i].IconAddress);
    SetModifiersContent(icons, static_cast<int>(buffs.size() - shown));
}

void BuffsListView::SetModifiersContent(const std::vector<std::string>& icons,
                                        int extraModifiersNumber) {
    Element* const content = Q("modifiers-list");
    if (!content) return;
    for (const auto& icon : _iconElements) icon->RemoveFromHierarchy();
    _iconElements.clear();
    for (const std::string& key : icons) {
        const auto icon = std::make_shared<TrovImage>();
        icon->SetName("iconModifier");
        icon->AddClass("buffs-list__icon");
        icon->SetImage(key.empty() ? "icon_help" : key);
        // Inserting at the number of icons so far keeps their order and puts them before other
        // children of the list.
        content->Insert(static_cast<int>(_iconElements.size()), icon);
        _iconElements.push_back(icon);
    }
    auto* const overflow = Q<toolkit::Label>("overflow-label");
    SetVisible(Q("extra-modifiers"), extraModifiersNumber > 0);
    if (overflow) overflow->SetText("+" + std::to_string(extraModifiersNumber));
}

}  // namespace ui
