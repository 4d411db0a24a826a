#pragma once

#include <string>

namespace base {

/// Returns the root certificates that the device trusts, as PEM text. Reads them again on each
/// call: from the file that SSL_CERT_FILE names, otherwise from the system's file. All TLS
/// connections use this function, because the underlying libraries look for certificates in
/// different places. Throws `IoError`.
std::string TrustedRoots();

}  // namespace base
