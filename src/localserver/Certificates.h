#pragma once

#include <filesystem>
#include <string>

namespace localserver {

/// Where only this machine finds a server.
inline constexpr const char* Loopback = "127.0.0.1";

/// A server's key and certificate for its address with the authority that signed it, as PEM texts.
struct Certificates {
    std::string Authority;
    std::string Server;
    std::string Key;
};

/// Makes an authority and lets it sign one certificate, for this machine's own use and for that of
/// others who know it by this address. The authority's key is taken from the file, or kept there
/// for the next one, which is then trusted like this one; without a file it is thrown away.
Certificates MakeCertificates(const std::string& address = Loopback,
                              const std::filesystem::path& authorityKey = {});

}  // namespace localserver
