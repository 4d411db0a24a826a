/*
 * Fills the image and name of a grid cell. A missing part is logged and otherwise ignored.
 */
#include "ui/core/utils/InventoryGridIcon.h"

#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"

namespace ui {

void InventoryGridIcon::UpdateImage(const std::string& className) {
    if (toolkit::Element* const image = Q("item-image")) {
        // Removes the class of the previous image, which would otherwise still apply. Classes from
        // the layout go too, so `className` must supply the whole style.
        image->ClearClasses();
        image->AddClass(className);
    } else {
        engine::Log::Error("Inventory grid icon: the image visual element could not be queried!");
    }
}

void InventoryGridIcon::UpdateLabel(const std::string& text) {
    if (auto* const name = Q<toolkit::Label>("item-name")) {
        name->SetText(text);
    } else {
        engine::Log::Error("Inventory grid icon: the label could not be queried!");
    }
}

}  // namespace ui
