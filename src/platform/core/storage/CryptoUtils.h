#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/Task.h"

namespace platform {
class Logger;
}

/// Encodes certificates and public keys in the formats that servers exchange.
namespace platform::CryptoUtils {

/// Returns the root certificate that a channel to this server needs in addition to those that the
/// device trusts. This is always an empty string: if the device doesn't trust the server, the error
/// is only logged. Connects to the server to find out.
base::Task<std::string> GetServerCertificateAsync(std::string url,
                                                  std::optional<int> timeoutMillis = std::nullopt,
                                                  std::shared_ptr<Logger> logger = nullptr);

/// Converts a certificate from DER to PEM.
std::string ExportToPEM(std::string_view der);

/// The two numbers of a public key, both big-endian.
struct RSAParameters {
    std::string Modulus;
    std::string Exponent;
};

/// Encodes a public key as an `RSAPublicKey` (RFC 8017) in DER.
std::string ExportRSAPublicKey(const RSAParameters& parameters);

void EncodeLength(std::string& out, int length);
void EncodeIntegerBigEndian(std::string& out, std::string_view value, bool forceUnsigned = true);

}  // namespace platform::CryptoUtils
