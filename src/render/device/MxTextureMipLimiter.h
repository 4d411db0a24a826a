#pragma once

#include <optional>

namespace render {

/// Leaves out the largest pictures of textures where the device has too little memory for them.
/// Main thread.
namespace MxTextureMipLimiter {
// Bytes that the server prescribes, as the log tells. They decide nothing.
inline std::optional<int> sCharacterTextureMemoryBudget, sSceneTextureMemoryBudget;

/// Once a frame. Decides anew where the memory or the config has changed.
void BeforeRender();
}  // namespace MxTextureMipLimiter

}  // namespace render
