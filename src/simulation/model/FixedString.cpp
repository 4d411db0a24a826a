/*
 * Converts between UTF-8 text and the raw bytes of a fixed-size buffer, which holds either UTF-8
 * or UTF-16. Sizes are in bytes throughout, so the value that Store returns is the count that Load
 * needs later. Store measures the text before it writes, so a string that is too long leaves the
 * buffer untouched.
 */
#include "simulation/model/FixedString.h"

#include <unicode/unistr.h>

#include "base/Exception.h"
#include "base/Text.h"

namespace simulation::detail {

namespace {

icu::UnicodeString ToUtf16(std::string_view text) {
    return icu::UnicodeString::fromUTF8(
        icu::StringPiece(text.data(), static_cast<int32_t>(text.size())));
}

}  // namespace

int SizeOf(std::string_view text, Encoding form) {
    return form == Encoding::Utf8 ? static_cast<int>(text.size()) : ToUtf16(text).length() * 2;
}

uint16_t Store(std::string_view text, char* buffer, int capacity, Encoding form) {
    if (SizeOf(text, form) > capacity) throw base::ArgumentError("String is too long");
    if (form == Encoding::Utf8) {
        text.copy(buffer, text.size());
        return static_cast<uint16_t>(text.size());
    }
    const icu::UnicodeString units = ToUtf16(text);
    std::memcpy(buffer, units.getBuffer(), units.length() * 2);
    return static_cast<uint16_t>(units.length() * 2);
}

std::string Load(const char* buffer, int count, Encoding form) {
    if (form == Encoding::Utf8) return std::string(buffer, count);
    icu::UnicodeString units;
    // ICU opens the string for writing here; releaseBuffer must follow with the number of units
    // before the string is read.
    char16_t* target = units.getBuffer(count / 2);
    std::memcpy(target, buffer, count);
    units.releaseBuffer(count / 2);
    std::string text;
    return units.toUTF8String(text);
}

}  // namespace simulation::detail
