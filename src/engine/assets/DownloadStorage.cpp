/*
 * Decides whether a download fits on the disk that holds the cache. Failures to measure the free
 * space are logged and become -1, which WillFit lets pass, so an unknown amount never blocks a
 * download.
 */
#include "engine/assets/DownloadStorage.h"

#include "base/CompositeFormat.h"
#include "engine/assets/AssetSystem.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace engine {

std::int64_t DownloadStorage::FreeBytes() {
    const std::filesystem::path& cache = AssetSystem::Current().Cache().Folder();
    std::filesystem::path folder = cache;
    std::error_code error;
    // The cache folder may not exist yet, so the nearest existing parent is measured instead.
    while (!std::filesystem::is_directory(folder, error)) {
        // A root is its own parent, and so is an empty path. Without this check the loop would
        // never end.
        if (folder == folder.parent_path()) {
            Log::Error(
                "[DownloadStorage] GetFilesystemFreeBytes > cannot establish free bytes for "
                "path: '" +
                cache.string() + "'");
            return -1;
        }
        folder = folder.parent_path();
    }
    try {
        return Device::Current().GetFreeBytes(folder);
    } catch (const std::exception& exception) {
        Log::Error(base::CompositeFormat(
            "[DownloadStorage] GetFilesystemFreeBytes > exception caught: {0}", exception.what()));
        return -1;
    }
}

// For 100 MiB this gives 2 * 100 + 128 = 328 MiB. Even a download of 0 bytes asks for the reserve.
std::int64_t DownloadStorage::RequiredBytes(std::int64_t downloadBytes) {
    return static_cast<std::int64_t>(static_cast<double>(downloadBytes) * CacheWriteMultiplier) +
           ReserveBytes;
}

DownloadStorage::Fit DownloadStorage::WillFit(std::int64_t downloadBytes) {
    const std::int64_t required = RequiredBytes(downloadBytes), free = FreeBytes();
    return {free < 0 || free >= required, required, free};
}

}  // namespace engine
