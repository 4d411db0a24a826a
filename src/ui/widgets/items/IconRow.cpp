/*
 * Keeps a row of images along with a list of those it added, so that they can be counted, found by
 * key and removed.
 */
#include "ui/widgets/items/IconRow.h"

#include "ui/widgets/base/TrovImage.h"

namespace ui {

std::vector<std::string> IconRow::IconNames() const {
    std::vector<std::string> names;
    for (const auto& icon : _icons) names.push_back(icon->Name());
    return names;
}

bool IconRow::HasIcon(const std::string& iconName) const {
    return std::ranges::any_of(_icons, [&](const auto& icon) { return icon->Name() == iconName; });
}

void IconRow::AddIcon(const std::string& icon, bool allowDuplicates) {
    Element* const container = Q("icons");
    if (!container || (!allowDuplicates && HasIcon(icon))) return;
    const auto image = std::make_shared<TrovImage>();
    // The key doubles as the element's name, which `HasIcon` and `IconNames` read. Renaming an
    // image would break the check for duplicates.
    image->SetName(icon);
    image->AddClass("icon-row__icon");
    image->SetImage(icon);
    container->Add(image);
    _icons.push_back(image);
}

void IconRow::AddIcons(const std::vector<std::string>& icons, bool allowDuplicates) {
    // Repeats within `icons` are caught too, as each icon is added before the next is checked.
    for (const std::string& icon : icons) AddIcon(icon, allowDuplicates);
}

void IconRow::ClearIcons() {
    for (const auto& icon : _icons) icon->RemoveFromHierarchy();
    _icons.clear();
}

}  // namespace ui
