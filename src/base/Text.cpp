/*
 * Implements the text helpers on UTF-8 bytes. The ASCII functions map single bytes and leave all
 * others alone, while the functions for whole scripts pass through `MapCase` to ICU, since a
 * letter's case can change its length. Splitting, trimming and cutting copy no text: they return
 * views that are valid only as long as the caller's text.
 */
#include "base/Text.h"

#include <unicode/bytestream.h>
#include <unicode/casemap.h>

#include <algorithm>

namespace base {

namespace {

// Unlike `std::tolower`, this doesn't depend on the C locale, and it accepts negative `char`
// values such as the bytes of "é".
char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }
char Upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c; }

/// Returns what `map(text, sink, status)` writes to the sink.
template <typename Function>
std::string MapCase(std::string_view text, Function map) {
    std::string out;
    // The size is only a first guess for the buffer. The output may be longer.
    icu::StringByteSink<std::string> sink(&out, static_cast<int32_t>(text.size()));
    UErrorCode status = U_ZERO_ERROR;
    map(icu::StringPiece(text.data(), static_cast<int32_t>(text.size())), sink, status);
    return out;
}

}  // namespace

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos;) {
        parts.push_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    // The rest after the last separator is always a part, so "a," gives "a" and "", and an empty
    // text gives one empty part.
    parts.push_back(text);
    return parts;
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    const size_t start = text.find_first_not_of(blanks);
    if (start == std::string_view::npos) return {};
    // A character that isn't blank exists here, so the backward search can't fail. For " a b " it
    // keeps 3 - 1 + 1 = 3 bytes.
    return text.substr(start, text.find_last_not_of(blanks) - start + 1);
}

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with) {
    std::string out;
    // An empty `what` would be found at 0 forever, so it replaces nothing. The search goes on
    // behind each match, so inserted text is never searched again.
    for (size_t at; !what.empty() && (at = text.find(what)) != std::string_view::npos;) {
        out += text.substr(0, at);
        out += with;
        text.remove_prefix(at + what.size());
    }
    return out += text;
}

std::string ToLowerAscii(std::string_view text) {
    std::string out(text);
    std::transform(out.begin(), out.end(), out.begin(), Lower);
    return out;
}

std::string ToUpperAscii(std::string_view text) {
    std::string out(text);
    std::transform(out.begin(), out.end(), out.begin(), Upper);
    return out;
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char x, char y) { return Lower(x) == Lower(y); });
}

std::string ToLower(std::string_view text) {
    return MapCase(text, [](auto from, auto& to, auto& status) {
        icu::CaseMap::utf8ToLower("", 0, from, to, nullptr, status);
    });
}

std::string ToUpper(std::string_view text, const std::string& language) {
    return MapCase(text, [&](auto from, auto& to, auto& status) {
        icu::CaseMap::utf8ToUpper(language.c_str(), 0, from, to, nullptr, status);
    });
}

std::string ToTitle(std::string_view text, const std::string& language) {
    return MapCase(text, [&](auto from, auto& to, auto& status) {
        icu::CaseMap::utf8ToTitle(language.c_str(), 0, nullptr, from, to, nullptr, status);
    });
}

std::string_view CutUtf8(std::string_view text, size_t maxBytes) {
    // Also ensures that `text[maxBytes]` below exists. That is the first byte cut off: while it
    // continues a character, the cut moves left. "aé" cut at 2 would split "é", so 1 byte remains.
    if (text.size() <= maxBytes) return text;
    while (maxBytes > 0 && (text[maxBytes] & 0xC0) == 0x80) --maxBytes;
    return text.substr(0, maxBytes);
}

size_t CountCharacters(std::string_view text) {
    // Counts the bytes that start a character, so a combining accent counts separately from its
    // letter.
    return std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; });
}

}  // namespace base
