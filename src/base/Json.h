#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

namespace base {

/// A JSON value that preserves the order of members. Headers that only mention it should include
/// <nlohmann/json_fwd.hpp>.
using Json = nlohmann::ordered_json;

/// Throws `FormatError` if the text isn't valid JSON or is nested deeper than `maxDepth`. The
/// message contains the position, but no part of the text.
Json ParseJson(std::string_view text, int maxDepth = 100);

/// Reads a size or an index. Throws `FormatError` for other values, which `get` would silently
/// convert.
size_t ReadSize(const Json& json);

/// Writes a single line or, if `indent` is given, a line per value with `indent` spaces per level.
/// Invalid UTF-8 is replaced with replacement characters.
std::string WriteJson(const Json& json, int indent = -1);

}  // namespace base
