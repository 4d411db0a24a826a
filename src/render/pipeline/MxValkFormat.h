#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Node.h"
#include "engine/math/Math.h"

namespace render {

namespace MxValkFormat {
/// Returns a text such as "1.5 KiB", in the player's language.
std::string FormatBytes(std::int64_t bytes);

/// These encode a unit vector as two numbers from −1 to 1, and decode it.
engine::Vector2 OctEncode(engine::Vector3 n);
engine::Vector3 OctDecodeUnnormalized(engine::Vector2 oct);
engine::Vector3 OctDecode(engine::Vector2 oct);
}  // namespace MxValkFormat

namespace MxValkBinding {
/// Returns the path from `from` down to `node`, or "" if they are the same node.
std::string GetPath(const engine::Node& from, const engine::Node& node);
/// Returns a hash of the name that ignores case and surrounding spaces; 0 for an empty name.
std::uint64_t GetStringFingerprint64(std::string_view name);
/// Never returns 0.
std::uint32_t HashArray(std::span<const std::uint32_t> values);
}  // namespace MxValkBinding

}  // namespace render
