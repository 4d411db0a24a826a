#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A cell with a picture and a name: the parts "item-image" and "item-name".
class InventoryGridIcon : public VisualElementWithSubscriptions {
public:
    /// The style sheet gives the class its picture.
    void UpdateImage(const std::string& className);
    void UpdateLabel(const std::string& text);
};

}  // namespace ui
