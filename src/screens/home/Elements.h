/*
 * Declares the registration of home elements; a forward-declared registry suffices for the
 * reference.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterHomeElements(toolkit::ElementRegistry& registry);

}  // namespace ui
