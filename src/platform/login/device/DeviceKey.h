#pragma once

#include <openssl/types.h>

#include <memory>
#include <string>
#include <string_view>

namespace platform {

/// The RSA key pair by which the server recognizes the device. Copies share the same key.
/// Thread-safe.
class DeviceKey {
public:
    static DeviceKey Generate();

    /// Throws a `FormatError` if `blob` isn't a private key.
    explicit DeviceKey(std::string_view blob);
    /// Returns the private key in the format in which the keychain stores it.
    std::string Blob() const;

    /// Returns the public key in DER.
    std::string PublicKey() const;
    /// Signs the text with RS256.
    std::string Sign(std::string_view text) const;

private:
    explicit DeviceKey(EVP_PKEY* key);

    std::shared_ptr<EVP_PKEY> _key;
};

}  // namespace platform
