#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Registers the elements that show friends, other players and chats.
void RegisterSocialElements(toolkit::ElementRegistry& registry);

}  // namespace ui
