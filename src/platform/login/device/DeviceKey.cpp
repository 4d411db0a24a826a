/*
 * Wraps OpenSSL's RSA keys. A key comes from Generate or from a stored blob, and both paths reject
 * null before the private constructor takes ownership, so the other methods can rely on _key. Blob
 * writes the format that ReadBlob reads. Failures of OpenSSL become exceptions.
 */
#include "platform/login/device/DeviceKey.h"

#include <openssl/bio.h>
#include <openssl/core_names.h>
#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>

#include "base/Exception.h"
#include "platform/core/storage/CryptoUtils.h"

namespace platform {

namespace {

using Bio = std::unique_ptr<BIO, decltype(&BIO_free)>;

EVP_PKEY* ReadBlob(std::string_view blob) {
    const Bio bio(BIO_new_mem_buf(blob.data(), static_cast<int>(blob.size())), &BIO_free);
    EVP_PKEY* const key = b2i_PrivateKey_bio(bio.get());
    // OpenSSL's error queue belongs to the thread, and an entry left here could be taken for the
    // failure of a later call.
    ERR_clear_error();
    if (!key) throw base::FormatError("The device's key is damaged");
    return key;
}

std::string Number(const EVP_PKEY* key, const char* name) {
    BIGNUM* number = nullptr;
    if (EVP_PKEY_get_bn_param(key, name, &number) != 1) throw base::Exception("not an RSA key");
    // Big-endian without leading zeros: 256 bytes for a 2048-bit modulus, 3 for the exponent
    // 65537.
    std::string bytes(BN_num_bytes(number), '\0');
    BN_bn2bin(number, reinterpret_cast<unsigned char*>(bytes.data()));
    BN_free(number);
    return bytes;
}

}  // namespace

DeviceKey::DeviceKey(EVP_PKEY* key) : _key(key, &EVP_PKEY_free) {}
DeviceKey::DeviceKey(std::string_view blob) : DeviceKey(ReadBlob(blob)) {}

DeviceKey DeviceKey::Generate() {
    EVP_PKEY* const key = EVP_RSA_gen(2048);  // its exponent is 65537
    if (!key) throw base::Exception("cannot make a key");
    return DeviceKey(key);
}

std::string DeviceKey::Blob() const {
    const Bio bio(BIO_new(BIO_s_secmem()), &BIO_free);
    if (i2b_PrivateKey_bio(bio.get(), _key.get()) <= 0)
        throw base::Exception("cannot write the key");
    // Will point into the BIO's own buffer, so the bytes must be copied before bio is destroyed,
    // as the return statement does.
    char* data = nullptr;
    const long size = BIO_get_mem_data(bio.get(), &data);
    return {data, static_cast<size_t>(size)};
}

std::string DeviceKey::PublicKey() const {
    return CryptoUtils::ExportRSAPublicKey(
        {Number(_key.get(), OSSL_PKEY_PARAM_RSA_N), Number(_key.get(), OSSL_PKEY_PARAM_RSA_E)});
}

std::string DeviceKey::Sign(std::string_view text) const {
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(),
                                                                          &EVP_MD_CTX_free);
    std::string signature(EVP_PKEY_get_size(_key.get()), '\0');
    // Passes the capacity in and receives the length written. Both are 256 for a 2048-bit key.
    size_t size = signature.size();
    if (EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, _key.get()) != 1 ||
        EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size,
                       reinterpret_cast<const unsigned char*>(text.data()), text.size()) != 1) {
        throw base::Exception("cannot sign");
    }
    signature.resize(size);
    return signature;
}

}  // namespace platform
