/*
 * Turns loosely typed values into the types that setters and styles expect. Each conversion tries
 * the kinds it accepts in turn and reports a failure as an empty optional. The numeric ones share
 * Number, while ToDeclarations relies on the style parser to find out what a property accepts.
 */
#include "toolkit/core/Convert.h"

#include <charconv>

#include "base/Text.h"
#include "toolkit/core/StyleSheet.h"

namespace toolkit {

namespace {

// Held numbers are cast, so 2.9 becomes 2 for an int, and a bool becomes 0 or 1. Text is left to
// ParseNumber for T itself.
template <class T>
std::optional<T> Number(const Value& value) {
    if (const auto* whole = std::get_if<int64_t>(&value)) return static_cast<T>(*whole);
    if (const auto* real = std::get_if<double>(&value)) return static_cast<T>(*real);
    if (const auto* flag = std::get_if<bool>(&value)) return static_cast<T>(*flag);
    if (const auto* text = std::get_if<std::string>(&value)) return base::ParseNumber<T>(*text);
    return std::nullopt;
}

template <class T>
std::string Print(T number) {
    // Enough for the longest results, 20 characters for an int64_t and 24 for a double in its
    // shortest form. No terminator is written, so the end pointer gives the length.
    char buffer[32];
    return {buffer, std::to_chars(buffer, std::end(buffer), number).ptr};
}

}  // namespace

// Text must be one of four spellings, so the text "1" gives no value although the number 1 gives
// true.
template <>
std::optional<bool> ConvertTo(const Value& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag;
    if (const auto* text = std::get_if<std::string>(&value)) {
        if (*text == "true" || *text == "True") return true;
        if (*text == "false" || *text == "False") return false;
        return std::nullopt;
    }
    // Read as a double so that 0.5 counts as true; an int would cut it to 0.
    const auto number = Number<double>(value);
    return number ? std::optional(*number != 0) : std::nullopt;
}

template <>
std::optional<int> ConvertTo(const Value& value) {
    return Number<int>(value);
}

template <>
std::optional<float> ConvertTo(const Value& value) {
    return Number<float>(value);
}

template <>
std::optional<std::string> ConvertTo(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    if (const auto* whole = std::get_if<int64_t>(&value)) return Print(*whole);
    if (const auto* real = std::get_if<double>(&value)) return Print(*real);
    if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
    return std::nullopt;
}

template <>
std::optional<Color> ConvertTo(const Value& value) {
    if (const auto* color = std::get_if<Color>(&value)) return *color;
    Color color;
    const auto* text = std::get_if<std::string>(&value);
    return text && ParseColor(*text, color) ? std::optional(color) : std::nullopt;
}

template <>
std::optional<Vector2> ConvertTo(const Value& value) {
    if (const auto* point = std::get_if<Vector2>(&value)) return *point;
    const auto* text = std::get_if<std::string>(&value);
    const auto parts = text ? Words(*text) : std::vector<std::string_view>();
    // Values that are neither a point nor text have no words and fail here, too.
    if (parts.size() != 2) return std::nullopt;
    const auto x = base::ParseNumber<float>(parts[0]), y = base::ParseNumber<float>(parts[1]);
    return x && y ? std::optional(Vector2{*x, *y}) : std::nullopt;
}

// A Value can't hold a list of floats, so text is the only source. One bad word rejects the whole
// list, while text without words gives an empty one.
template <>
std::optional<std::vector<float>> ConvertTo(const Value& value) {
    const auto* text = std::get_if<std::string>(&value);
    if (!text) return std::nullopt;
    std::vector<float> numbers;
    for (const std::string_view word : Words(*text)) {
        const auto number = base::ParseNumber<float>(word);
        if (!number) return std::nullopt;
        numbers.push_back(*number);
    }
    return numbers;
}

std::vector<Declaration> ToDeclarations(std::string_view property, const Value& value) {
    std::vector<Declaration> result;
    if (const auto* text = std::get_if<std::string>(&value)) {
        ParseStyle(property, *text, result);
    } else if (const auto* flag = std::get_if<bool>(&value)) {
        // A bool yields 0 to show and 1 to hide; for properties other than these two it yields no
        // declarations.
        if (property == "display") {
            result.push_back({StyleProperty::Display, *flag ? 0 : 1});
        } else if (property == "visibility") {
            result.push_back({StyleProperty::Visibility, *flag ? 0 : 1});
        }
    } else if (const auto* color = std::get_if<Color>(&value)) {
        // Parsing a placeholder color tells whether the property takes colors and which
        // declarations it expands to. The real color then replaces the value in each.
        if (ParseStyle(property, "#000", result)) {
            for (Declaration& declaration : result) declaration.Value = *color;
        }
    } else if (const auto* image = std::get_if<ImagePtr>(&value)) {
        if (property == "background-image") {
            result.push_back({StyleProperty::BackgroundImage, *image});
        }
    } else if (const auto number = ConvertTo<std::string>(value)) {
        // Only whole and real numbers get here, as text and bools were handled above: 12 is parsed
        // like the text "12".
        ParseStyle(property, *number, result);
    }
    return result;
}

}  // namespace toolkit
