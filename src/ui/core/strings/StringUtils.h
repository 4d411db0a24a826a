#pragma once

#include <string>
#include <string_view>

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "ui/core/strings/Text.h"

/// Formats texts and numbers according to the device's language.
namespace ui::StringUtils {

std::string FormatNumber(int32_t number);
std::string FormatNumber(int64_t number);
std::string FormatNumber(float number);
std::string FormatCurrency(int32_t number);
/// Abbreviates a number: "999", "12K", "1.23M". Further digits are cut off, not rounded.
std::string FormatNumberAbbreviated(int64_t number);
/// The same with thousands as the largest unit: "1,234K".
std::string FormatNumberAbbreviatedThousands(int64_t number);

std::string ToUpper(std::string_view text);
/// Returns the text without the prefix, or the whole text if it doesn't begin with it.
std::string_view TrimPrefix(std::string_view text, std::string_view prefix);
std::string_view TrimSuffix(std::string_view text, std::string_view suffix);
/// Capitalizes the words: "Expires In".
std::string FormatTitleCase(std::string_view text);

namespace detail {
inline std::string Localized(int32_t number) { return FormatNumber(number); }
inline std::string Localized(float number) { return FormatNumber(number); }
template <class T>
decltype(auto) Localized(const T& value) {
    if constexpr (std::is_convertible_v<const T&, std::string>) {
        return StringsBase::GetString(value);
    } else {
        return value;
    }
}
}  // namespace detail

/// Fills in a format string. The format and its string arguments may be ids of texts.
template <class... Args>
std::string Format(const std::string& format, const Args&... args) {
    if (format.empty()) return {};
    return base::CompositeFormat(base::Culture::Device(), StringsBase::GetString(format),
                                 detail::Localized(args)...);
}

}  // namespace ui::StringUtils
