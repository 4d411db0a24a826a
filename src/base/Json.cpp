#include "base/Json.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/Exception.h"

namespace base {

namespace {

[[noreturn]] void Fail(std::string_view text, size_t at, std::string_view what) {
    const std::string_view before = text.substr(0, at);
    const auto line = 1 + std::count(before.begin(), before.end(), '\n');
    const auto column = at - (before.rfind('\n') + 1) + 1;  // npos + 1 is 0
    throw FormatError(CompositeFormat("JSON line {0}, column {1}: {2}", line, column, what));
}

void CheckDepth(std::string_view text, int maxDepth) {
    int depth = 0;
    bool quoted = false;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (quoted) {
            if (c == '\\') ++i;
            if (c == '"') quoted = false;
        } else if (c == '"') {
            quoted = true;
        } else if (c == '{' || c == '[') {
            if (++depth > maxDepth) Fail(text, i, "nested too deeply");
        } else if (c == '}' || c == ']') {
            --depth;
        }
    }
}

}  // namespace

Json ParseJson(std::string_view text, int maxDepth) {
    CheckDepth(text, maxDepth);
    try {
        return Json::parse(text);
    } catch (const Json::parse_error& error) {
        Fail(text, std::min(text.size(), error.byte ? error.byte - 1 : 0), "not as it should be");
    } catch (const Json::out_of_range&) {
        Fail(text, 0, "a number out of range");
    }
}

std::string WriteJson(const Json& json, int indent) {
    return json.dump(indent, ' ', false, Json::error_handler_t::replace);
}

}  // namespace base
