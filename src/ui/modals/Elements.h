/*
 * Declares the registration of the dialogs' element types, for which a forward declaration of the
 * registry is enough.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterModalElements(toolkit::ElementRegistry& registry);

}  // namespace ui
