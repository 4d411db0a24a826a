/*
 * Produces random bytes, SHA-256 and HMAC-SHA-256 digests and AES-CBC encryption through OpenSSL.
 * Both AES functions go through `RunAes`, which appends to the caller's string. `EncryptAes` puts
 * a fresh initialization vector into that string first, and `DecryptAes` splits those 16 bytes off
 * again before it decrypts the rest.
 */
#include "base/Crypto.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <memory>

#include "base/Exception.h"

namespace base {

namespace {

// The AES block size, and so the length of the CBC initialization vector, is the same for all key
// lengths.
constexpr size_t blockSize = 16;

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

/// Encrypts or decrypts `bytes` and appends the result to `out`. Returns false on failure.
bool RunAes(std::string_view bytes, std::string_view key, std::string_view start, bool encrypt,
            std::string& out) {
    const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_cbc()
                               : key.size() == 24 ? EVP_aes_192_cbc()
                               : key.size() == 32 ? EVP_aes_256_cbc()
                                                  : nullptr;
    if (!cipher)
        throw ArgumentError("An AES key has 16, 24 or 32 bytes, not " + std::to_string(key.size()));

    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(
        EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    const size_t before = out.size();
    // Padding adds 1 to 16 bytes, so one more block is enough: 16 bytes of text become 32.
    out.resize(before + bytes.size() + blockSize);
    int length = 0;
    int last = 0;
    const bool ok =
        EVP_CipherInit_ex(context.get(), cipher, nullptr, Bytes(key), Bytes(start), encrypt) == 1 &&
        EVP_CipherUpdate(context.get(), Bytes(out) + before, &length, Bytes(bytes),
                         static_cast<int>(bytes.size())) == 1 &&
        EVP_CipherFinal_ex(context.get(), Bytes(out) + before + length, &last) == 1;
    // Cuts the spare room off. Encrypting 3 bytes gives a `length` of 0 and a `last` of 16. If the
    // initialization fails, both are 0 and `out` gets its old size back.
    out.resize(before + length + last);
    return ok;
}

}  // namespace

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1)
        throw IoError("Failed to generate random bytes");
    return bytes;
}

std::string Sha256(std::string_view bytes) {
    std::string digest(32, '\0');
    EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), nullptr, EVP_sha256(), nullptr);
    return digest;
}

std::string HmacSha256(std::string_view bytes, std::string_view key) {
    std::string digest(32, '\0');
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), Bytes(bytes), bytes.size(),
         Bytes(digest), nullptr);
    return digest;
}

std::string EncryptAes(std::string_view bytes, std::string_view key) {
    const std::string start = RandomBytes(blockSize);
    // A copy, because `RunAes` resizes `out`, and a view of its beginning could then dangle.
    std::string out = start;
    if (!RunAes(bytes, key, start, true, out)) throw InvalidOperationError("AES encryption failed");
    return out;
}

std::string DecryptAes(std::string_view encrypted, std::string_view key) {
    std::string out;
    // The size is tested first because `substr` throws `std::out_of_range` for a start beyond the
    // end. Exactly 16 bytes pass this test but fail in the final step, which finds no padding
    // block.
    if (encrypted.size() < blockSize ||
        !RunAes(encrypted.substr(blockSize), key, encrypted.substr(0, blockSize), false, out)) {
        throw FormatError("The encrypted data is damaged, or the key is wrong");
    }
    return out;
}

}  // namespace base
