#pragma once

#include <string>
#include <string_view>

namespace base {

/// Bytes are held in strings. Reading throws `FormatError` for what isn't the encoding.

std::string ToBase64(std::string_view bytes);
std::string FromBase64(std::string_view text);

/// The form for addresses and tokens: "-" and "_" in place of "+" and "/", no padding.
std::string ToBase64Url(std::string_view bytes);
std::string FromBase64Url(std::string_view text);

/// Two small letters or digits a byte; reading takes capitals too.
std::string ToHex(std::string_view bytes);
std::string FromHex(std::string_view text);

/// As in the query of an address and in a form: a blank is "+", most other signs are "%" and two
/// digits.
std::string EscapeQuery(std::string_view text);
std::string UnescapeQuery(std::string_view text);

}  // namespace base
