#pragma once

#include <memory>

namespace ui {

/// Marks what views tell the game and each other. Plain records derive from it; whoever handles one
/// finds it by its exact type.
struct IUIMessage {
    virtual ~IUIMessage() = default;
};

using UIMessagePtr = std::shared_ptr<const IUIMessage>;

}  // namespace ui
