#pragma once

#include <map>

#include "toolkit/core/Element.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

using ItemDataPtr = std::shared_ptr<ItemVisualElementData>;

/// Names elements after the items that they show, so that other code can find them, and follows
/// changes of the items' names. An element has one item at a time.
class ItemDataNameChangeListenerCollection {
public:
    void AddOrReplace(const ItemDataPtr& item, toolkit::Element& element);
    void RemoveForVisualElement(toolkit::Element& element) { _listeners.erase(&element); }
    void Clear() { _listeners.clear(); }

private:
    std::map<toolkit::Element*, base::Subscription> _listeners;
};

}  // namespace ui
