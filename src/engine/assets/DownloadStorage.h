#pragma once

#include <cstdint>

namespace engine {

/// The room that downloads have and need. −1 bytes free means that nobody knows.
namespace DownloadStorage {

constexpr double CacheWriteMultiplier = 2;
constexpr std::int64_t ReserveBytes = std::int64_t{128} << 20;

std::int64_t FreeBytes();
std::int64_t RequiredBytes(std::int64_t downloadBytes);

struct Fit {
    bool WillFit;
    std::int64_t RequiredBytes, FreeBytes;
};
/// What nobody knows does fit.
Fit WillFit(std::int64_t downloadBytes);

}  // namespace DownloadStorage
}  // namespace engine
