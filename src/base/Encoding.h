#pragma once

#include <string>
#include <string_view>

namespace base {

/// Binary data is held in strings. All decoding functions throw `FormatError` for invalid input.

std::string ToBase64(std::string_view bytes);
std::string FromBase64(std::string_view text);

/// The URL-safe variant, with "-" and "_" in place of "+" and "/" and without padding.
std::string ToBase64Url(std::string_view bytes);
std::string FromBase64Url(std::string_view text);

/// Encodes each byte as two lowercase digits. Decoding accepts uppercase digits, too.
std::string ToHex(std::string_view bytes);
std::string FromHex(std::string_view text);

/// The encoding of URL queries and HTML forms: a space becomes "+", and most other special
/// characters become "%" and two digits.
std::string EscapeQuery(std::string_view text);
std::string UnescapeQuery(std::string_view text);

}  // namespace base
