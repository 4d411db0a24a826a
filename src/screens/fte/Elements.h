/*
 * Declares the tutorial's element registration, with `ElementRegistry` merely forward-declared.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterTutorialElements(toolkit::ElementRegistry& registry);

}  // namespace ui
