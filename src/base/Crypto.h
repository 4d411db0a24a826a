#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace base {

/// Returns cryptographically secure random bytes.
std::string RandomBytes(size_t count);

/// Returns the digest as 32 bytes.
std::string Sha256(std::string_view bytes);

/// Returns a digest, as 32 bytes, that can only be computed with the key. It proves that the bytes
/// come from someone who has the key.
std::string HmacSha256(std::string_view bytes, std::string_view key);

/// Encrypts with AES in CBC mode with PKCS#7 padding. The key's length, 16, 24 or 32 bytes, selects
/// the variant. The result begins with the random 16-byte initialization vector. Throws
/// `ArgumentError` for other key lengths, as does `DecryptAes`.
std::string EncryptAes(std::string_view bytes, std::string_view key);

/// Throws `FormatError` if the data is truncated or was encrypted with another key, as far as this
/// can be detected.
std::string DecryptAes(std::string_view encrypted, std::string_view key);

}  // namespace base
