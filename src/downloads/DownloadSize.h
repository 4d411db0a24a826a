#pragma once

#include <cstdint>
#include <string>

namespace downloads {

/// Numbers of bytes as the player reads them.
namespace DownloadSize {

/// "1.5 MB", in the largest unit that gives at least 1.
std::string Format(std::int64_t bytes, int decimals);
/// "0.25 MB", whatever the size.
std::string FormatMegabytes(std::int64_t bytes);

}  // namespace DownloadSize
}  // namespace downloads
