#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Adds what friends, other players and chats are shown with.
void RegisterSocialElements(toolkit::ElementRegistry& registry);

}  // namespace ui
