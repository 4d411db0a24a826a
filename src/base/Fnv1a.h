#pragma once

#include <cstdint>
#include <string_view>

namespace base {

/// Returns the 32-bit FNV-1a hash of a text. To hash a text in pieces, pass the hash of the
/// previous pieces.
constexpr uint32_t Fnv1a(std::string_view text, uint32_t hash = 0x811C9DC5) {
    for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 0x01000193;
    return hash;
}

}  // namespace base
