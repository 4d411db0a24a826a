#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

namespace base {

/// Keeps its members in their order. A header that only mentions it includes
/// <nlohmann/json_fwd.hpp>.
using Json = nlohmann::ordered_json;

/// Throws `FormatError`, which names the place and none of the text, for what isn't JSON or is
/// nested deeper than `maxDepth`.
Json ParseJson(std::string_view text, int maxDepth = 100);

/// A size or an index: `get` would turn anything else into one as well. Throws `FormatError`.
size_t ReadSize(const Json& json);

/// In one line, or in lines of their own with `indent` blanks a level. Bytes that aren't UTF-8
/// become replacement characters.
std::string WriteJson(const Json& json, int indent = -1);

}  // namespace base
