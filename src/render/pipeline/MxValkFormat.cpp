/*
 * Independent helpers without shared state: they format byte counts, map unit vectors to a square
 * and back by way of an octahedron, and build paths and hashes for names. Encoding and decoding
 * must fold the lower half of the sphere in the same way, so change them together.
 */
#include "render/pipeline/MxValkFormat.h"

#include <algorithm>
#include <cmath>

#include "base/CompositeFormat.h"
#include "base/Text.h"

namespace render {

using engine::Vector2, engine::Vector3;

std::string MxValkFormat::FormatBytes(std::int64_t bytes) {
    static constexpr const char* Units[] = {"B", "KiB", "MiB", "GiB", "TiB", "PiB"};
    // Converting before taking the absolute value keeps the lowest 64-bit number from overflowing.
    double value = std::abs(static_cast<double>(bytes));
    size_t unit = 0;
    // 1536 becomes 1.5 KiB. Values beyond the last unit stay in PiB, however large.
    for (; value >= 1024 && unit + 1 < std::size(Units); ++unit) value /= 1024;
    return base::CompositeFormat("{0}{1:F1} {2}", bytes < 0 ? "-" : "", value, Units[unit]);
}

Vector2 MxValkFormat::OctEncode(Vector3 n) {
    // Projects the vector onto the octahedron |x| + |y| + |z| = 1. It must not be zero, since that
    // sum is the divisor.
    Vector2 p = Vector2{n.x, n.y} / (std::abs(n.x) + std::abs(n.y) + std::abs(n.z));
    // Folds the lower half outward into the corners of the square: (0, 0, -1) becomes (1, 1).
    if (n.z < 0) {
        p = {std::copysign(1 - std::abs(p.y), p.x < 0 ? -1.f : 1.f),
             std::copysign(1 - std::abs(p.x), p.y < 0 ? -1.f : 1.f)};
    }
    return {std::clamp(p.x, -1.f, 1.f), std::clamp(p.y, -1.f, 1.f)};
}

Vector3 MxValkFormat::OctDecodeUnnormalized(Vector2 oct) {
    // For points in the corners, z is negative and t undoes the fold: (1, 1) gives z = -1 and t =
    // 1, hence (0, 0, -1).
    const float z = 1 - std::abs(oct.x) - std::abs(oct.y), t = std::max(-z, 0.f);
    return {oct.x + (oct.x >= 0 ? -t : t), oct.y + (oct.y >= 0 ? -t : t), z};
}

Vector3 MxValkFormat::OctDecode(Vector2 oct) {
    const Vector3 v = OctDecodeUnnormalized(oct);
    const float length = v.Length();
    return length > 1e-5f ? v / length : Vector3();
}

std::string MxValkBinding::GetPath(const engine::Node& from, const engine::Node& node) {
    std::string path;
    // If `from` isn't an ancestor, the walk ends at the root, and the path includes the root's
    // name.
    for (const engine::Node* at = &node; at && at != &from; at = at->Parent()) {
        path = path.empty() ? at->Name() : at->Name() + "/" + path;
    }
    return path;
}

std::uint64_t MxValkBinding::GetStringFingerprint64(std::string_view name) {
    name = base::Trim(name);
    if (name.empty()) return 0;
    // This is FNV-1a over the bytes of the lowercase name.
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const char unit : base::ToLower(name)) {
        hash = (hash ^ static_cast<unsigned char>(unit)) * 0x100000001b3;
    }
    return hash;
}

std::uint32_t MxValkBinding::HashArray(std::span<const std::uint32_t> values) {
    // Starting from the length makes arrays such as {0} and {0, 0} begin with different states.
    std::uint32_t h = static_cast<std::uint32_t>(values.size()) * 0x9e3779b9;
    for (const std::uint32_t value : values) {
        h = (h ^ value) * 0x85ebca6b;
        h ^= h >> 13;
    }
    h = (h ^ (h >> 16)) * 0x7feb352d;
    h = (h ^ (h >> 15)) * 0x846ca68b;
    h ^= h >> 16;
    return h < 2 ? 1 : h;
}

}  // namespace render
