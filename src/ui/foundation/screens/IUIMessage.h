#pragma once

#include <memory>

namespace ui {

/// The base of the messages that views send to the game and to each other. Messages are plain
/// structs; a handler is registered for their exact type.
struct IUIMessage {
    virtual ~IUIMessage() = default;
};

using UIMessagePtr = std::shared_ptr<const IUIMessage>;

}  // namespace ui
