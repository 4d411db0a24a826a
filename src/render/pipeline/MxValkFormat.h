#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Node.h"
#include "engine/math/Math.h"

namespace render {

namespace MxValkFormat {
/// "1.5 KiB", in the player's language.
std::string FormatBytes(std::int64_t bytes);

/// A unit vector as two numbers from −1 to 1, and back.
engine::Vector2 OctEncode(engine::Vector3 n);
engine::Vector3 OctDecodeUnnormalized(engine::Vector2 oct);
engine::Vector3 OctDecode(engine::Vector2 oct);
}  // namespace MxValkFormat

namespace MxValkBinding {
/// The way from `from` down to `node`: "" for itself.
std::string GetPath(const engine::Node& from, const engine::Node& node);
/// Stands for a name: blanks around it and capitals don't count. 0 for an empty one.
std::uint64_t GetStringFingerprint64(std::string_view name);
/// Never 0.
std::uint32_t HashArray(std::span<const std::uint32_t> values);
}  // namespace MxValkBinding

}  // namespace render
