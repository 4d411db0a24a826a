/*
 * Converts JSON arrays and strings to vectors and colors, and throws on malformed colors.
 */
#include "fight/core/ReadText.h"

#include <charconv>

#include "base/Exception.h"

namespace fight {

engine::Vector3 ReadVector(const base::Json& json) {
    return {json.at(0).get<float>(), json.at(1).get<float>(), json.at(2).get<float>()};
}

engine::Color ReadColor(const base::Json& json) {
    const auto& text = json.get_ref<const std::string&>();
    std::uint32_t number = 0;
    const char* const end = text.data() + text.size();
    // `from_chars` stops at the first character that isn't a hex digit, so "#12G456" ends early
    // and is rejected.
    if (text.size() != 7 || text[0] != '#' ||
        std::from_chars(text.data() + 1, end, number, 16).ptr != end) {
        throw base::FormatError("Not a color: " + text);
    }
    // "#FF8000" gives 128 / 255 at shift 8.
    const auto part = [&](int shift) { return static_cast<float>(number >> shift & 255) / 255; };
    return {part(16), part(8), part(0), 1};
}

}  // namespace fight
