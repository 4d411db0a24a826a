#pragma once

#include <cstdint>
#include <filesystem>
#include <shared_mutex>

#include "platform/core/storage/Cache.h"

namespace platform {

/// Stores each entry in its own file, and deletes the least recently read files when the folder
/// grows too large. Must be owned by a `shared_ptr`, because pending operations keep the cache
/// alive.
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

    std::shared_mutex _mutex;  ///< shared by writers, exclusive while files are deleted
    int64_t _currentSize = 0;  ///< upper bound of the total size; exact after each `Prune`
};

class FileCacheFactory : public ICacheFactory {
public:
    /// `maxSizeMB` limits each cache separately.
    explicit FileCacheFactory(std::filesystem::path baseDirectory, int maxSizeMB = 100);

    std::shared_ptr<ICache> CreateCache(const std::string& name,
                                        const std::string& encryptionKey) override;

private:
    const std::filesystem::path _baseDirectory;
    const int _maxSizeMB;
};

}  // namespace platform
