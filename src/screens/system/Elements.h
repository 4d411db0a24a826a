#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Settings, the profile and the like.
void RegisterSystemElements(toolkit::ElementRegistry& registry);

}  // namespace ui
