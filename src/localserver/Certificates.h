#pragma once

#include <string>

namespace localserver {

/// A server's key and certificate for 127.0.0.1 with the authority that signed it, as PEM texts.
struct Certificates {
    std::string Authority;
    std::string Server;
    std::string Key;
};

/// Makes a new authority and lets it sign one certificate; the authority's key is thrown away.
Certificates MakeCertificates();

}  // namespace localserver
