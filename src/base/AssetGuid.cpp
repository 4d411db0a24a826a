/*
 * Converts GUIDs to and from upper-case hexadecimal without padding, by way of the unsigned type,
 * so that negative values survive the round trip.
 */
#include "base/AssetGuid.h"

#include <charconv>
#include <cstdio>

namespace base {

std::string AssetGuid::ToString() const {
    char text[17];
    std::snprintf(text, sizeof(text), "%llX", static_cast<unsigned long long>(Value));
    return text;
}

AssetGuid AssetGuid::Parse(std::string_view text) {
    uint64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    // Trailing characters make the text invalid: "12G" gives zero, not 0x12.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return {static_cast<int64_t>(value)};
}

}  // namespace base
