#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace base {

/// Returns the parts between the separators, including empty ones. A text without separators is one
/// part.
std::vector<std::string_view> Split(std::string_view text, char separator);

/// Concatenates the parts, with `separator` between them.
template <typename Range>
std::string Join(const Range& parts, std::string_view separator) {
    std::string joined;
    bool first = true;
    for (const auto& part : parts) {
        if (!first) joined += separator;
        joined += part;
        first = false;
    }
    return joined;
}

/// Returns the text without spaces, tabs and line breaks at both ends.
std::string_view Trim(std::string_view text);

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with);

/// Parses the whole text as a number. Returns no value for anything else.
template <typename T>
requires std::integral<T> || std::floating_point<T> std::optional<T> ParseNumber(
    std::string_view text) {
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

/// These functions only convert and compare the letters A to Z. For names, keys and headers.
std::string ToLowerAscii(std::string_view text);
std::string ToUpperAscii(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

/// These functions support the letters of all scripts, and the rules of `language` if it is given.
/// For text that the player reads.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text, const std::string& language = {});
/// Capitalizes each word, as in "Two Words".
std::string ToTitle(std::string_view text, const std::string& language = {});

/// Returns the longest prefix of at most `maxBytes` bytes that doesn't end inside a character.
std::string_view CutUtf8(std::string_view text, size_t maxBytes);

/// Returns the number of characters in a UTF-8 text.
size_t CountCharacters(std::string_view text);

}  // namespace base
