#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace base {

/// The parts between the separators, empty ones included; one part for a text without any.
std::vector<std::string_view> Split(std::string_view text, char separator);

/// The parts with `separator` between each two.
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

/// The text without the blanks, tabs and line breaks at both ends.
std::string_view Trim(std::string_view text);

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with);

/// The whole text as a number; none for anything else.
template <typename T>
    requires std::integral<T> || std::floating_point<T>
std::optional<T> ParseNumber(std::string_view text) {
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

/// These change and compare the letters A to Z only: for names, keys and headers.
std::string ToLowerAscii(std::string_view text);
std::string ToUpperAscii(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

/// These know the letters of every script, and the rules of a language where one is given: for what
/// the player reads.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text, const std::string& language = {});
/// "Two Words"
std::string ToTitle(std::string_view text, const std::string& language = {});

/// The longest beginning of at most `maxBytes` bytes that doesn't end inside a character.
std::string_view CutUtf8(std::string_view text, size_t maxBytes);

/// The number of characters in UTF-8.
size_t CountCharacters(std::string_view text);

}  // namespace base
