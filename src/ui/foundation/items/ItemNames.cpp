/*
 * Gives an element its item's name at once, and again whenever the item reports a new one, for as
 * long as the subscription stays in the map.
 */
#include "ui/foundation/items/ItemNames.h"

namespace ui {

namespace {
// An item without a name leaves the element's name as it is.
void Name(toolkit::Element& element, const ItemVisualElementData& item) {
    if (item.ItemVisualElementName()) element.SetName(*item.ItemVisualElementName());
}
}  // namespace

void ItemDataNameChangeListenerCollection::AddOrReplace(const ItemDataPtr& item,
                                                        toolkit::Element& element) {
    if (!item) return;
    const auto weak = element.weak_from_this();
    _listeners[&element] = item->OnPropertyChanged(
        [weak, item = item.get()](toolkit::DataSource&, std::string_view property) {
            const auto named = weak.lock();
            if (named && property == "ItemVisualElementName") Name(*named, *item);
        });
    Name(element, *item);
}

}  // namespace ui
