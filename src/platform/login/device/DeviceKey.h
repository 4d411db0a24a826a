#pragma once

#include <openssl/types.h>

#include <memory>
#include <string>
#include <string_view>

namespace platform {

/// The RSA key pair by which the server knows the device again. Shared handle. Any thread.
class DeviceKey {
public:
    static DeviceKey Generate();

    /// Throws a `FormatError` for what isn't a private key's blob.
    explicit DeviceKey(std::string_view blob);
    /// The private key as the keychain holds it.
    std::string Blob() const;

    /// The DER bytes of the public half.
    std::string PublicKey() const;
    /// Signs the text by RS256.
    std::string Sign(std::string_view text) const;

private:
    explicit DeviceKey(EVP_PKEY* key);

    std::shared_ptr<EVP_PKEY> _key;
};

}  // namespace platform
