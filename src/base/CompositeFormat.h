#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Culture.h"
#include "base/UtcTime.h"

namespace google::protobuf {
class Message;
}

namespace base {

struct FormatArg;

/// An argument that formats itself. It can be created from any type `T` with a free function
/// `std::string FormatValue(const T&, std::string_view format, const Culture&)` in its namespace.
struct Formattable {
    const void* Value;
    std::string (*Write)(const void* value, std::string_view format, const Culture& culture);
};

/// Exceptions are formatted as their message, protobuf messages as JSON.
std::string FormatValue(const std::exception_ptr& error, std::string_view format,
                        const Culture& culture);
std::string FormatValue(const std::exception& error, std::string_view format,
                        const Culture& culture);
std::string FormatValue(const google::protobuf::Message& message, std::string_view format,
                        const Culture& culture);

/// Times take "o" and patterns such as "yyyy-MM-dd HH:mm:ss.fff", "MMMM d" and "h:mm tt"; durations
/// take patterns such as "hh:mm:ss". Literal letters must be quoted.
std::string FormatValue(const UtcTime& time, std::string_view format, const Culture& culture);
std::string FormatValue(const Ticks& span, std::string_view format, const Culture& culture);

template <typename T>
concept HasFormatValue = requires(const T& value, std::string_view format, const Culture& culture) {
    { FormatValue(value, format, culture) } -> std::convertible_to<std::string>;
};

using FormatVariant =
    std::variant<std::monostate, bool, int32_t, int64_t, uint32_t, uint64_t, float, double,
                 std::string_view, std::vector<FormatArg>, Formattable>;

/// An argument of a composite format: nothing, a bool, a number, a string, a formattable object, or
/// a list of arguments. Strings and objects aren't copied and must outlive the argument.
struct FormatArg : FormatVariant {
    FormatArg() = default;
    FormatArg(std::nullopt_t) {}
    FormatArg(bool value) : FormatVariant(value) {}
    template <std::integral T>
    requires(!std::same_as<T, bool> && !std::same_as<T, char>) FormatArg(T value)
        : FormatVariant(Widen(value)) {}
    FormatArg(float value) : FormatVariant(value) {}
    FormatArg(double value) : FormatVariant(value) {}
    FormatArg(std::string_view value) : FormatVariant(value) {}
    FormatArg(const std::string& value) : FormatVariant(std::string_view(value)) {}
    FormatArg(const char* value) {
        if (value) emplace<std::string_view>(value);
    }
    FormatArg(std::vector<FormatArg> values) : FormatVariant(std::move(values)) {}
    template <HasFormatValue T>
    FormatArg(const T& value)
        : FormatVariant(
              Formattable{&value, [](const void* v, std::string_view f, const Culture& c) {
                              return FormatValue(*static_cast<const T*>(v), f, c);
                          }}) {}
    template <typename T>
    FormatArg(const std::optional<T>& value) : FormatArg(value ? FormatArg(*value) : FormatArg()) {}

    const FormatVariant& Variant() const { return *this; }

private:
    template <std::integral T>
    static auto Widen(T value) {
        if constexpr (std::signed_integral<T>) {
            return std::conditional_t<sizeof(T) <= 4, int32_t, int64_t>(value);
        } else {
            return std::conditional_t<sizeof(T) <= 4, uint32_t, uint64_t>(value);
        }
    }
};

/// Called first for each item. Returns the item's text, or no value to use the default formatting.
using CustomFormatter =
    std::function<std::optional<std::string>(std::string_view itemFormat, const FormatArg& arg)>;

/// Replaces the items "{index[,alignment][:format]}" of `format` with the arguments; "{{" and "}}"
/// stand for literal braces. Throws `FormatError` for an unbalanced brace or an index without an
/// argument.
std::string FormatArgs(std::string_view format, std::span<const FormatArg> args,
                       const Culture& culture = Culture::Invariant(),
                       const CustomFormatter& formatter = nullptr);

/// Formats one argument. Numbers take the standard formats C, D, E, F, G, N, P, R and X, optionally
/// with a precision ("N0", "F1"), and digit patterns ("#,0.##", "00"). Halves are rounded away from
/// zero.
std::string FormatOne(const FormatArg& arg, std::string_view format = {},
                      const Culture& culture = Culture::Invariant());

/// Formats independently of the language: `CompositeFormat("{0,-5:N0} of {1}", count, name)`.
template <typename... Args>
std::string CompositeFormat(std::string_view format, const Args&... args) {
    return FormatArgs(format, std::array<FormatArg, sizeof...(Args)>{FormatArg(args)...});
}

/// Formats numbers and dates as usual in `culture`, for text that the player reads.
template <typename... Args>
std::string CompositeFormat(const Culture& culture, std::string_view format, const Args&... args) {
    return FormatArgs(format, std::array<FormatArg, sizeof...(Args)>{FormatArg(args)...}, culture);
}

}  // namespace base
