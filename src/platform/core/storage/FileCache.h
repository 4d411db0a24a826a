#pragma once

#include <cstdint>
#include <filesystem>
#include <shared_mutex>

#include "platform/core/storage/Cache.h"

namespace platform {

/// Keeps one file per entry, and deletes those unread for longest where the folder grows too large.
/// Held by `shared_ptr`: operations on their way keep it alive.
class FileCache : public ICache, public std::enable_shared_from_this<FileCache> {
public:
    FileCache(std::filesystem::path directory, int maxSizeMB);

    base::Task<std::optional<std::string>> Get(std::string key) override;
    base::Task<> Set(std::string key, std::string value) override;
    base::Task<> Delete(std::string key) override;

private:
    std::filesystem::path PathOf(const std::string& key) const;
    void Store(const std::filesystem::path& path, const std::string& value);
    void Prune();

    const std::filesystem::path _directory;
    const int64_t _maxSize;

    std::shared_mutex _mutex;  ///< shared by those who write files, whole for who deletes old ones
    int64_t _currentSize = 0;  ///< of all files, or more: each count of the folder sets it right
};

class FileCacheFactory : public ICacheFactory {
public:
    /// Each of its caches may take up the whole size.
    explicit FileCacheFactory(std::filesystem::path baseDirectory, int maxSizeMB = 100);

    std::shared_ptr<ICache> CreateCache(const std::string& name,
                                        const std::string& encryptionKey) override;

private:
    const std::filesystem::path _baseDirectory;
    const int _maxSizeMB;
};

}  // namespace platform
