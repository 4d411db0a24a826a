#pragma once

#include <filesystem>
#include <string>

namespace localserver {

/// The address of servers that only this machine can reach.
inline constexpr const char* Loopback = "127.0.0.1";

/// A server's certificate and private key, and the certificate of the authority that signed it, as
/// PEM texts.
struct Certificates {
    std::string Authority;
    std::string Server;
    std::string Key;
};

/// Creates a certificate authority and a server certificate signed by it, which is valid for the
/// loopback address and for `address`. The authority's private key is read from the file
/// `authorityKey`, or created there, so that clients that trust this authority also trust later
/// ones with the same file. Without a file, the key is discarded.
Certificates MakeCertificates(const std::string& address = Loopback,
                              const std::filesystem::path& authorityKey = {});

}  // namespace localserver
