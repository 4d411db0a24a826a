#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/Task.h"

namespace platform {
class Logger;
}

/// Certificates and public keys in the forms that servers exchange.
namespace platform::CryptoUtils {

/// The root certificate that a channel to this server needs besides those that the device trusts:
/// none (an empty text) where they vouch for the server. Where they don't, that is logged and the
/// answer is the same. Connects to find out.
base::Task<std::string> GetServerCertificateAsync(std::string url,
                                                  std::optional<int> timeoutMillis = std::nullopt,
                                                  std::shared_ptr<Logger> logger = nullptr);

/// The PEM text of a certificate's DER bytes.
std::string ExportToPEM(std::string_view der);

/// A public key's two numbers, both big-endian.
struct RSAParameters {
    std::string Modulus;
    std::string Exponent;
};

/// The DER bytes of an `RSAPublicKey` (RFC 8017).
std::string ExportRSAPublicKey(const RSAParameters& parameters);

void EncodeLength(std::string& out, int length);
void EncodeIntegerBigEndian(std::string& out, std::string_view value, bool forceUnsigned = true);

}  // namespace platform::CryptoUtils
