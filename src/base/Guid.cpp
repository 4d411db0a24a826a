/*
 * Formats 16 bytes, random or from the SHA-256 hash of a name, as a GUID.
 */
#include "base/Guid.h"

#include "base/Crypto.h"

namespace base {

namespace {

std::string ToText(std::string bytes, int version) {
    // The version becomes the first digit of the third group: 0xab with version 4 gives 0x4b.
    bytes[6] = static_cast<char>((bytes[6] & 0x0f) | version << 4);
    bytes[8] = static_cast<char>((bytes[8] & 0x3f) | 0x80);  // the variant

    std::string text;
    text.reserve(36);
    for (size_t i = 0; i < 16; ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        // Masking after the shift drops the sign bits of a negative char.
        text += "0123456789abcdef"[bytes[i] >> 4 & 15];
        text += "0123456789abcdef"[bytes[i] & 15];
    }
    return text;
}

}  // namespace

std::string NewGuid() { return ToText(RandomBytes(16), 4); }

std::string GuidOf(std::string_view name) { return ToText(Sha256(name), 8); }

}  // namespace base
