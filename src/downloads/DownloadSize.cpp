/*
 * Turns byte counts into short texts, either in the unit that suits the size or in megabytes.
 */
#include "downloads/DownloadSize.h"

#include "base/CompositeFormat.h"

namespace downloads {

std::string DownloadSize::Format(std::int64_t bytes, int decimals, const base::Culture& culture) {
    constexpr const char* Prefixes[] = {"", "K", "M", "G", "T"};
    // French speakers write "Mo" for "mégaoctets".
    const char* const byte = culture.Locale.starts_with("fr") ? "o" : "B";
    if (bytes < 1) return std::string("0 M") + byte;
    size_t unit = 0;
    double value = static_cast<double>(bytes);
    // 1536 bytes become 1.5 with the prefix K. The bound on unit keeps larger values in T, so 2048
    // T is not divided again.
    for (; value >= 1024 && unit + 1 < std::size(Prefixes); ++unit) value /= 1024;
    return base::FormatOne(value, "F" + std::to_string(decimals), culture) + " " + Prefixes[unit] +
           byte;
}

std::string DownloadSize::FormatMegabytes(std::int64_t bytes) {
    const double megabytes = static_cast<double>(bytes) / (1 << 20);
    // Also covers zero and negative counts; the limit is about 10486 bytes.
    if (megabytes < 0.01) return "<0.01MB";
    return base::CompositeFormat(base::Culture::Device(), "{0:0.00} MB", megabytes);
}

}  // namespace downloads
