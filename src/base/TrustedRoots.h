#pragma once

#include <string>

namespace base {

/// The certificates of the authorities that the device trusts, as PEM text, read anew at each call:
/// from the file that SSL_CERT_FILE names, else from the system's. Every TLS connection takes them
/// from here, since the libraries below disagree about where they lie. Throws `IoError`.
std::string TrustedRoots();

}  // namespace base
