#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace base {

/// Bytes that nobody can foresee.
std::string RandomBytes(size_t count);

/// The digest's 32 bytes.
std::string Sha256(std::string_view bytes);

/// The same, but nobody can work it out who doesn't have the key: proves that the bytes come from
/// somebody who has.
std::string HmacSha256(std::string_view bytes, std::string_view key);

/// AES in CBC mode with PKCS#7 padding; the key's 16, 24 or 32 bytes choose the variant. The result
/// begins with the 16 random bytes that its encryption started from.
/// Both throw `ArgumentError` for another length of key.
std::string EncryptAes(std::string_view bytes, std::string_view key);

/// Throws `FormatError` for what is cut off or was encrypted with another key, as far as that
/// shows.
std::string DecryptAes(std::string_view encrypted, std::string_view key);

}  // namespace base
