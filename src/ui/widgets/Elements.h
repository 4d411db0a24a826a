#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterWidgetElements(toolkit::ElementRegistry& registry);

}  // namespace ui
