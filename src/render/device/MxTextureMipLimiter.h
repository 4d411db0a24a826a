#pragma once

#include <optional>

namespace render {

/// Omits the largest mip levels of textures on devices with little memory. Main thread only.
namespace MxTextureMipLimiter {
// Budgets in bytes that the server prescribes. They are only logged, and have no effect.
inline std::optional<int> sCharacterTextureMemoryBudget, sSceneTextureMemoryBudget;

/// Call once a frame. Updates the limit when the device's memory or the config has changed.
void BeforeRender();
}  // namespace MxTextureMipLimiter

}  // namespace render
