#pragma once

#include <cstdint>

namespace engine {

/// Computes how much disk space is free, and how much a download needs. -1 free bytes means that
/// the free space is unknown.
namespace DownloadStorage {

constexpr double CacheWriteMultiplier = 2;
constexpr std::int64_t ReserveBytes = std::int64_t{128} << 20;

std::int64_t FreeBytes();
std::int64_t RequiredBytes(std::int64_t downloadBytes);

struct Fit {
    bool WillFit;
    std::int64_t RequiredBytes, FreeBytes;
};
/// `WillFit` is true if the free space is unknown.
Fit WillFit(std::int64_t downloadBytes);

}  // namespace DownloadStorage
}  // namespace engine
