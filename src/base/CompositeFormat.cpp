/*
 * Expands composite formats such as "{0,-5:N0}" and turns single arguments into text. `FormatArgs`
 * copies literal text up to the next brace and then lets an `ItemReader` parse the item. Both work
 * on the same position, so the reader's calls must follow the order of the item's parts: index,
 * alignment, format, closing brace. The text comes from the custom formatter if it returns one,
 * otherwise from `FormatOne`, which chooses by the type that the argument holds.
 */
#include "base/CompositeFormat.h"

#include <google/protobuf/util/json_util.h>

#include "base/Exception.h"
#include "base/NumberFormat.h"
#include "base/Text.h"
#include "base/Unhandled.h"

namespace base {

namespace {

/// Reads one item, from the character after its "{" to its "}".
class ItemReader {
public:
    ItemReader(std::string_view format, size_t& at) : _format(format), _at(at) {}

    int Number() {
        SkipBlanks();
        const size_t start = _at;
        int value = 0;
        while (_at < _format.size() && _format[_at] >= '0' && _format[_at] <= '9') {
            value = value * 10 + (_format[_at++] - '0');
            // Checked after each digit, so `value` never exceeds 10009 and can't overflow, however
            // many digits follow. The limit applies to the index as well as to the width.
            if (value > MaxNumber) Fail();
        }
        // Without a digit there is no number: "{}", "{x}" and "{-1}" all end here.
        if (_at == start) Fail();
        SkipBlanks();
        return value;
    }

    bool Take(char c) {
        if (_at >= _format.size() || _format[_at] != c) return false;
        ++_at;
        return true;
    }

    std::string_view Format() {
        const size_t end = _format.find_first_of("{}", _at);
        // An item's format can't contain braces, not even doubled ones.
        if (end == std::string_view::npos || _format[end] == '{') Fail();
        const std::string_view text = _format.substr(_at, end - _at);
        // Stops at the "}" without consuming it, because `FormatArgs` takes it for items with and
        // without a format.
        _at = end;
        return text;
    }

    void SkipBlanks() {
        while (_at < _format.size() && _format[_at] == ' ') ++_at;
    }

    [[noreturn]] void Fail() const {
        throw FormatError("Malformed item at " + std::to_string(_at) + " of the format \"" +
                          std::string(_format) + "\"");
    }

private:
    static constexpr int MaxNumber = 1000;  // formats come from the server: limit the padding

    std::string_view _format;
    size_t& _at;
};

}  // namespace

std::string FormatValue(const std::exception_ptr& error, std::string_view, const Culture&) {
    return error ? MessageOf(error) : "";
}

std::string FormatValue(const std::exception& error, std::string_view, const Culture&) {
    return error.what();
}

std::string FormatValue(const google::protobuf::Message& message, std::string_view,
                        const Culture&) {
    std::string json;
    const auto status = google::protobuf::util::MessageToJsonString(message, &json);
    // A message that can't be written as JSON still yields readable text.
    return status.ok() ? json : message.ShortDebugString();
}

std::string FormatOne(const FormatArg& arg, std::string_view format, const Culture& culture) {
    return std::visit(
        [&]<typename T>(const T& value) -> std::string {
            if constexpr (std::same_as<T, std::monostate>) {
                return {};
            } else if constexpr (std::same_as<T, bool>) {
                return value ? "True" : "False";
            } else if constexpr (std::same_as<T, std::string_view>) {
                return std::string(value);
            } else if constexpr (std::same_as<T, Formattable>) {
                return value.Write(value.Value, format, culture);
            } else if constexpr (std::same_as<T, std::vector<FormatArg>>) {
                std::string all;
                for (const FormatArg& one : value) {
                    if (!all.empty()) all += ", ";
                    // The format applies to each element: the list 1, 2 with "00" becomes "01,
                    // 02". Nested lists come out flat, since they use the same separator.
                    all += FormatOne(one, format, culture);
                }
                return all;
            } else {
                return FormatNumber(value, format, culture);
            }
        },
        arg.Variant());
}

std::string FormatArgs(std::string_view format, std::span<const FormatArg> args,
                       const Culture& culture, const CustomFormatter& formatter) {
    std::string out;
    out.reserve(format.size() + args.size() * 8);
    size_t at = 0;
    while (at < format.size()) {
        // Without another brace the search returns `npos`, which the minimum turns into the end of
        // the format.
        const size_t brace = std::min(format.find_first_of("{}", at), format.size());
        out.append(format, at, brace - at);
        at = brace;
        if (at == format.size()) break;

        ItemReader item(format, at);
        const char c = format[at++];
        // A doubled brace stands for itself. In "{{{0}}}" with the argument 1, the first two
        // braces give "{", then "{0}" gives "1" and the last two give "}".
        if (item.Take(c)) {
            out += c;
            continue;
        }
        // A single "}" outside an item has no partner.
        if (c == '}') item.Fail();

        const size_t index = item.Number();
        int width = 0;
        bool left = false;
        if (item.Take(',')) {
            item.SkipBlanks();
            left = item.Take('-');
            width = item.Number();
        }
        const std::string_view itemFormat = item.Take(':') ? item.Format() : std::string_view();
        if (!item.Take('}')) item.Fail();
        if (index >= args.size()) item.Fail();

        std::optional<std::string> text;
        if (formatter) text = formatter(itemFormat, args[index]);
        // An empty string from the formatter counts as a result; only a missing value leads to the
        // default.
        if (!text) text = FormatOne(args[index], itemFormat, culture);

        // The width counts characters, not bytes: "né" has three bytes in UTF-8 but counts as two,
        // so a width of 5 adds three blanks. Without a width, counting is skipped.
        const int length = width ? static_cast<int>(CountCharacters(*text)) : 0;
        // Text longer than the width is never cut: width 1 and length 2 give max(0, -1), so no
        // padding.
        const size_t padding = std::max(0, width - length);
        if (!left) out.append(padding, ' ');
        out += *text;
        if (left) out.append(padding, ' ');
    }
    return out;
}

}  // namespace base
