/*
 * Reads words, numbers and colors from style text. ParseColor tries names first, then hexadecimal
 * digits, then the function form, for which it uses Words and ParseNumber. Failures are reported
 * by returning false, and ParseColor leaves its output untouched then.
 */
#include "toolkit/look/ReadText.h"

#include <charconv>
#include <unordered_map>

namespace toolkit {

// The words point into the text, so it must outlive them. Commas count as blanks, and runs of
// blanks give no empty words: "1, 2,,3" has three.
std::vector<std::string_view> Words(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n,";
    std::vector<std::string_view> words;
    for (size_t at = text.find_first_not_of(blanks); at != std::string_view::npos;) {
        const size_t end = std::min(text.find_first_of(blanks, at), text.size());
        words.push_back(text.substr(at, end - at));
        at = text.find_first_not_of(blanks, end);
    }
    return words;
}

bool ParseNumber(std::string_view text, float& number, std::string_view& unit) {
    // std::from_chars accepts a minus sign but no plus sign.
    if (text.starts_with('+')) text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The unit is whatever follows the number: "12.5px" gives 12.5 and "px".
    unit = text.substr(end - text.data());
    return error == std::errc();
}

bool ParseColor(std::string_view text, Color& color) {
    static const std::unordered_map<std::string_view, Color> names{
        {"transparent", Color::Clear},    {"white", Color::White},
        {"black", Color::Black},          {"red", {1, 0, 0, 1}},
        {"green", {0, .5f, 0, 1}},        {"blue", {0, 0, 1, 1}},
        {"yellow", {1, 1, 0, 1}},         {"orange", {1, .65f, 0, 1}},
        {"purple", {.5f, 0, .5f, 1}},     {"gray", {.5f, .5f, .5f, 1}},
        {"grey", {.5f, .5f, .5f, 1}},     {"cyan", {0, 1, 1, 1}},
        {"magenta", {1, 0, 1, 1}},        {"lime", {0, 1, 0, 1}},
        {"silver", {.75f, .75f, .75f, 1}}};
    const auto named = names.find(text);
    if (named != names.end()) {
        color = named->second;
        return true;
    }
    if (text.starts_with('#')) {
        text.remove_prefix(1);
        uint32_t bits = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
        // All characters must be digits, so "#12g" fails here although its start could be read.
        if (error != std::errc() || end != text.data() + text.size()) return false;
        const auto part = [&](int shift, uint32_t most) {
            // Dividing by the largest value maps both digit counts to 0 to 1: "#f80" gives 15 / 15
            // = 1, 8 / 15 = 0.53 and 0.
            return float(bits >> shift & most) / most;
        };
        switch (text.size()) {
            case 3:
                color = {part(8, 15), part(4, 15), part(0, 15), 1};
                return true;
            case 6:
                color = {part(16, 255), part(8, 255), part(0, 255), 1};
                return true;
            case 8:
                color = {part(24, 255), part(16, 255), part(8, 255), part(0, 255)};
                return true;
            default:
                return false;
        }
    }
    const size_t open = text.find('(');
    if (!text.starts_with("rgb") || open == std::string_view::npos || !text.ends_with(')')) {
        return false;
    }
    const auto words = Words(text.substr(open + 1, text.size() - open - 2));
    // The alpha stays 1 if there are just three words.
    float parts[4] = {0, 0, 0, 1};
    if (words.size() < 3 || words.size() > 4) return false;
    for (size_t i = 0; i < words.size(); ++i) {
        std::string_view unit;
        if (!ParseNumber(words[i], parts[i], unit) || !unit.empty()) return false;
        // Colors range to 255, but alpha is already a fraction: "rgba(255, 0, 0, 0.5)" gives 1, 0,
        // 0, 0.5.
        if (i < 3) parts[i] /= 255;
    }
    color = {parts[0], parts[1], parts[2], parts[3]};
    return true;
}

}  // namespace toolkit
