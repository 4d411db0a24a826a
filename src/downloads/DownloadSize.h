#pragma once

#include <cstdint>
#include <string>

#include "base/Culture.h"

namespace downloads {

/// Formats numbers of bytes for the player.
namespace DownloadSize {

/// Uses the largest unit in which the value is at least 1: "1.5 MB", or "1,5 Mo" in French.
std::string Format(std::int64_t bytes, int decimals,
                   const base::Culture& culture = base::Culture::Device());
/// Always uses megabytes: "0.25 MB".
std::string FormatMegabytes(std::int64_t bytes);

}  // namespace DownloadSize
}  // namespace downloads
