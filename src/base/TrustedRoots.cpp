/*
 * Loads the root certificates' text, treating an empty SSL_CERT_FILE like an unset one.
 */
#include "base/TrustedRoots.h"

#include <cstdlib>

#include "base/Files.h"

namespace base {

std::string TrustedRoots() {
    const char* file = std::getenv("SSL_CERT_FILE");
    return ReadFile(file && *file ? file : "/etc/ssl/certs/ca-certificates.crt");
}

}  // namespace base
