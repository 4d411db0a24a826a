#pragma once

#include <map>

#include "toolkit/core/Element.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

using ItemDataPtr = std::shared_ptr<ItemVisualElementData>;

/// Gives elements the names that their items have, so that others can find them, for as long as
/// they show them. An element has one item at a time.
class ItemDataNameChangeListenerCollection {
public:
    void AddOrReplace(const ItemDataPtr& item, toolkit::Element& element);
    void RemoveForVisualElement(toolkit::Element& element) { _listeners.erase(&element); }
    void Clear() { _listeners.clear(); }

private:
    std::map<toolkit::Element*, base::Subscription> _listeners;
};

}  // namespace ui
