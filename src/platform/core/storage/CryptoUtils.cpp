#include "platform/core/storage/CryptoUtils.h"

#include <algorithm>
#include <bit>

#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/HttpClient.h"
#include "base/Text.h"
#include "platform/core/Logger.h"

namespace platform::CryptoUtils {

base::Task<std::string> GetServerCertificateAsync(std::string url, std::optional<int> timeoutMillis,
                                                  std::shared_ptr<Logger> logger) {
    try {
        const size_t scheme = url.find("://");
        if (scheme == std::string::npos) throw base::FormatError("Not an address");
        if (base::EqualsIgnoreCase(std::string_view(url).substr(0, scheme), "https")) {
            co_await base::TestConnection(url,
                                          std::chrono::milliseconds(timeoutMillis.value_or(0)));
        }
    } catch (const std::exception& error) {
        if (logger)
            logger->Logf(LogLevel::Error, "failed to fetch cert from {0}, ex: {1}", url, error);
    }
    co_return "";
}

std::string ExportToPEM(std::string_view der) {
    const std::string text = base::ToBase64(der);
    std::string pem = "-----BEGIN CERTIFICATE-----\n";
    for (size_t at = 0; at < text.size(); at += 76) {
        if (at) pem += "\r\n";
        pem.append(text, at, 76);
    }
    return pem + "\n-----END CERTIFICATE-----\n";
}

std::string ExportRSAPublicKey(const RSAParameters& parameters) {
    std::string numbers;
    EncodeIntegerBigEndian(numbers, parameters.Modulus);
    EncodeIntegerBigEndian(numbers, parameters.Exponent);
    std::string out = "\x30";
    EncodeLength(out, static_cast<int>(numbers.size()));
    return out + numbers;
}

void EncodeLength(std::string& out, int length) {
    if (length < 0) throw base::ArgumentError("Length must be non-negative");
    if (length < 0x80) {
        out += static_cast<char>(length);
        return;
    }
    const int bytes = (std::bit_width(static_cast<unsigned>(length)) + 7) / 8;
    out += static_cast<char>(0x80 | bytes);
    for (int i = bytes - 1; i >= 0; --i) out += static_cast<char>(length >> (8 * i));
}

void EncodeIntegerBigEndian(std::string& out, std::string_view value, bool forceUnsigned) {
    out += '\x02';
    value.remove_prefix(std::min(value.find_first_not_of('\0'), value.size()));
    if (value.empty()) {
        out += std::string_view("\x01\x00", 2);
        return;
    }
    const bool padded = forceUnsigned && static_cast<unsigned char>(value[0]) > 0x7F;
    EncodeLength(out, static_cast<int>(value.size()) + padded);
    if (padded) out += '\0';
    out += value;
}

}  // namespace platform::CryptoUtils
