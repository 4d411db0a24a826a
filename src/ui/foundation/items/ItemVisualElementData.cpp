/*
 * Stores the state of an item and publishes changes under the name of the property, so that
 * listeners can follow them. The element's name is put together in `UpdateComputedProperties`, not
 * in the setters of its two parts.
 */
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

void ItemVisualElementData::SetIsItemSelected(bool selected) {
    SetAndPublish(IsItemSelected_, selected, "IsItemSelected");
}

void ItemVisualElementData::SetIsItemDisabled(bool disabled) {
    SetAndPublish(IsItemDisabled_, disabled, "IsItemDisabled");
}

void ItemVisualElementData::SetItemSelectedIndex(int index) {
    SetAndPublish(ItemSelectedIndex_, index, "ItemSelectedIndex");
}

// Setting "a" and then "b" leaves "a" as the name to remove; setting "b" once more leaves none.
void ItemVisualElementData::SetItemClassName(std::string name) {
    _itemClassNameToRemove.clear();
    std::string previous = ItemClassName_;
    if (SetAndPublish(ItemClassName_, std::move(name), "ItemClassName")) {
        _itemClassNameToRemove = std::move(previous);
    }
}

void ItemVisualElementData::SetItemVisualElementNamePrefix(std::string prefix) {
    SetAndPublish(ItemVisualElementNamePrefix_, std::move(prefix), "ItemVisualElementNamePrefix");
}

void ItemVisualElementData::SetItemVisualElementNameSpecifier(std::string specifier) {
    SetAndPublish(ItemVisualElementNameSpecifier_, std::move(specifier),
                  "ItemVisualElementNameSpecifier");
}

void ItemVisualElementData::UpdateComputedProperties() {
    // While neither part has ever been set, this returns early and the name stays unset instead of
    // becoming an empty string.
    if (ItemVisualElementNamePrefix_ == _lastPrefix &&
        ItemVisualElementNameSpecifier_ == _lastSpecifier) {
        return;
    }
    _lastPrefix = ItemVisualElementNamePrefix_;
    _lastSpecifier = ItemVisualElementNameSpecifier_;
    SetAndPublish(ItemVisualElementName_, _lastPrefix + _lastSpecifier, "ItemVisualElementName");
}

}  // namespace ui
