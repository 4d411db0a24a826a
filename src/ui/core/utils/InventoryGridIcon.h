#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A cell with an image and a name. Its parts are "item-image" and "item-name".
class InventoryGridIcon : public VisualElementWithSubscriptions {
public:
    /// Sets the image by a class of the style sheet.
    void UpdateImage(const std::string& className);
    void UpdateLabel(const std::string& text);
};

}  // namespace ui
