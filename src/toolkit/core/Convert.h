#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "toolkit/core/Data.h"
#include "toolkit/look/ReadText.h"
#include "toolkit/look/Style.h"

namespace toolkit {

/// Converts a value to a bool, int, float, string, color and so on. Strings are parsed. Numbers are
/// converted to strings in their shortest form. Enumerations with `ENUM_NAMES` are converted from
/// their names or numbers. For other types, the value must already hold this type. Returns no value
/// if the conversion isn't possible.
template <class T>
std::optional<T> ConvertTo(const Value& value);
template <>
std::optional<int> ConvertTo(const Value& value);

template <class T>
std::optional<T> ConvertTo(const Value& value) {
    if constexpr (std::is_enum_v<T>) {
        if (const auto* text = std::get_if<std::string>(&value)) {
            for (const auto& known : EnumNamesOf(T{})) {
                if (*text == known.Name) return static_cast<T>(known.Value);
            }
            return std::nullopt;
        }
        const auto number = ConvertTo<int>(value);
        return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
    } else {
        const T* held = std::get_if<T>(&value);
        return held ? std::optional(*held) : std::nullopt;
    }
}
template <>
std::optional<bool> ConvertTo(const Value& value);
template <>
std::optional<float> ConvertTo(const Value& value);
template <>
std::optional<std::string> ConvertTo(const Value& value);
template <>
std::optional<Color> ConvertTo(const Value& value);
template <>
std::optional<Vector2> ConvertTo(const Value& value);  // "x, y"
template <>
std::optional<std::vector<float>> ConvertTo(const Value& value);

/// Calls `use` with the converted value. Returns false if the conversion isn't possible.
template <class T, class Use>
bool With(const Value& value, Use&& use) {
    const std::optional<T> converted = ConvertTo<T>(value);
    if (converted) use(*converted);
    return converted.has_value();
}

/// Returns the declarations that set a style property to a value of any kind. For "display" and
/// "visibility", a bool shows or hides the element.
std::vector<Declaration> ToDeclarations(std::string_view property, const Value& value);

}  // namespace toolkit
