/*
 * Converts bytes to and from Base64, hexadecimal and URL query text. Both Base64 variants share
 * `Encode` and `Decode` and differ in the alphabet they pass and in padding, which only the
 * standard functions add and remove. `UnescapeQuery` decodes its digits with `FromHex`, so a bad
 * digit there gives the same `FormatError`.
 */
#include "base/Encoding.h"

#include <array>
#include <cstdint>

#include "base/Exception.h"

namespace base {

namespace {

constexpr std::string_view standardLetters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::string_view urlLetters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

constexpr std::array<int8_t, 256> Reverse(std::string_view letters) {
    std::array<int8_t, 256> values{};
    // -1 marks characters outside the alphabet, as 0 is the value of "A".
    values.fill(-1);
    for (size_t i = 0; i < letters.size(); ++i) {
        values[static_cast<unsigned char>(letters[i])] = static_cast<int8_t>(i);
    }
    return values;
}
constexpr auto standardValues = Reverse(standardLetters);
constexpr auto urlValues = Reverse(urlLetters);

std::string Encode(std::string_view bytes, std::string_view letters) {
    std::string text;
    // Four letters for every three bytes begun: 4 bytes reserve 8.
    text.reserve((bytes.size() + 2) / 3 * 4);
    uint32_t bits = 0;
    int count = 0;
    for (const char c : bytes) {
        bits = bits << 8 | static_cast<unsigned char>(c);
        // `count` is the number of low bits not yet written; older bits above them are masked off.
        // "M" is 77: the first letter is 77 >> 2 = 19, "T", and 2 bits remain.
        for (count += 8; count >= 6;) text += letters[bits >> (count -= 6) & 63];
    }
    // Fills the remaining bits up with zeros on the right. For "M", 77 << 4 & 63 is 16, "Q", so
    // the text is "TQ".
    if (count) text += letters[bits << (6 - count) & 63];
    return text;
}

/// Decodes `text`, which must not contain padding.
std::string Decode(std::string_view text, const std::array<int8_t, 256>& values) {
    std::string bytes;
    bytes.reserve(text.size() * 3 / 4);
    uint32_t bits = 0;
    int count = 0;
    for (const char c : text) {
        const int value = values[static_cast<unsigned char>(c)];
        if (value < 0) throw FormatError("Invalid Base64: character outside the alphabet");
        bits = bits << 6 | static_cast<uint32_t>(value);
        count += 6;
        // The cast keeps only the lowest 8 bits. "TQ" gives 19 << 6 | 16 = 1232, and 1232 >> 4 is
        // 77, "M". The 4 bits left over are the encoder's filler.
        if (count >= 8) bytes += static_cast<char>(bits >> (count -= 8));
    }
    // A lone last letter has 6 bits, too few for a byte. Other valid lengths leave 0, 2 or 4 bits.
    if (count == 6) throw FormatError("Invalid Base64: truncated");
    return bytes;
}

}  // namespace

std::string ToBase64(std::string_view bytes) {
    std::string text = Encode(bytes, standardLetters);
    // The outer remainder turns 4 into 0: 6 letters get two "=", 8 get none.
    text.append((4 - text.size() % 4) % 4, '=');
    return text;
}

std::string FromBase64(std::string_view text) {
    // Declared out here because `text` may become a view of it and is used until the end.
    std::string joined;
    if (text.find_first_of(" \t\r\n") != std::string_view::npos) {
        for (const char c : text) {
            if (c != ' ' && c != '\t' && c != '\r' && c != '\n') joined += c;
        }
        text = joined;
    }
    if (text.size() % 4) throw FormatError("Invalid Base64: truncated");
    // Removes at most two. A third "=" stays and is rejected by `Decode` as outside the alphabet.
    for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);
    return Decode(text, standardValues);
}

std::string ToBase64Url(std::string_view bytes) { return Encode(bytes, urlLetters); }

std::string FromBase64Url(std::string_view text) { return Decode(text, urlValues); }

std::string ToHex(std::string_view bytes) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const char c : bytes) {
        // Without the cast, a negative `char` would give a negative index. The mask below needs
        // none.
        text += digits[static_cast<unsigned char>(c) >> 4];
        text += digits[c & 15];
    }
    return text;
}

std::string FromHex(std::string_view text) {
    const auto digit = [](char c) {
        if (c >= '0' && c <= '9') return c - '0';
        if (c >= 'a' && c <= 'f') return c - 'a' + 10;
        if (c >= 'A' && c <= 'F') return c - 'A' + 10;
        throw FormatError("Invalid hexadecimal text: not a digit");
    };
    if (text.size() % 2) throw FormatError("Invalid hexadecimal text: odd number of digits");
    std::string bytes;
    bytes.reserve(text.size() / 2);
    for (size_t i = 0; i < text.size(); i += 2) {
        bytes += static_cast<char>(digit(text[i]) << 4 | digit(text[i + 1]));
    }
    return bytes;
}

std::string EscapeQuery(std::string_view text) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string out;
    for (const char c : text) {
        // Explicit ranges don't depend on the C locale. Bytes of multibyte characters are escaped
        // one by one: "é" in UTF-8 becomes "%C3%A9".
        if ((c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
            c == '-' || c == '_' || c == '.' || c == '~') {
            out += c;
        } else if (c == ' ') {
            // A real "+" goes to the last branch and becomes "%2B", so decoding can tell the two
            // apart.
            out += '+';
        } else {
            out += '%';
            out += digits[static_cast<unsigned char>(c) >> 4];
            out += digits[c & 15];
        }
    }
    return out;
}

std::string UnescapeQuery(std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%') {
            // Two digits must follow: "%4" fails as 3 > 2, while "%41" passes.
            if (i + 3 > text.size()) throw FormatError("Invalid URL-encoded text: truncated");
            out += FromHex(text.substr(i + 1, 2));
            // Skips the digits; the loop itself steps over the "%".
            i += 2;
        } else {
            out += text[i] == '+' ? ' ' : text[i];
        }
    }
    return out;
}

}  // namespace base
