#include "platform/core/storage/FileCache.h"

#include <algorithm>
#include <tuple>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/WorkerPool.h"

namespace platform {

namespace fs = std::filesystem;

FileCache::FileCache(fs::path directory, int maxSizeMB)
    : _directory(std::move(directory)), _maxSize(int64_t{maxSizeMB} << 20) {
    base::CreateFolders(_directory);
    Prune();
}

base::Task<std::optional<std::string>> FileCache::Get(std::string key) {
    return base::RunOnWorker([self = shared_from_this(), key = std::move(key)] {
        return base::ReadFileIfThere(self->PathOf(key));
    });
}

base::Task<> FileCache::Set(std::string key, std::string value) {
    return base::RunOnWorker([self = shared_from_this(), key = std::move(key),
                              value = std::move(value)] { self->Store(self->PathOf(key), value); });
}

base::Task<> FileCache::Delete(std::string key) {
    return base::RunOnWorker([self = shared_from_this(), key = std::move(key)] {
        base::DeleteFile(self->PathOf(key));
        const std::lock_guard lock(self->_mutex);
        self->Prune();
    });
}

fs::path FileCache::PathOf(const std::string& key) const {
    const fs::path path(key);
    if (path.empty() || path.is_absolute() ||
        std::find(path.begin(), path.end(), "..") != path.end()) {
        throw base::ArgumentError("The cache key \"" + key + "\" is outside of the cache folder");
    }
    return _directory / path;
}

void FileCache::Store(const fs::path& path, const std::string& value) {
    {
        const std::shared_lock lock(_mutex);
        base::WriteFile(path, value);
    }
    const std::lock_guard lock(_mutex);
    _currentSize += static_cast<int64_t>(value.size());
    if (_currentSize > _maxSize) Prune();
}

void FileCache::Prune() {
    std::vector<base::FileEntry> files = base::ListFiles(_directory);
    int64_t size = 0;
    for (const base::FileEntry& file : files) size += file.Size;
    if (size > _maxSize) {
        std::sort(files.begin(), files.end(), [](const auto& a, const auto& b) {
            return std::tie(a.AccessedNs, a.Path) < std::tie(b.AccessedNs, b.Path);
        });
        for (const base::FileEntry& file : files) {
            base::DeleteFile(file.Path);
            size -= file.Size;
            if (size <= _maxSize) break;
        }
    }
    _currentSize = size;
}

FileCacheFactory::FileCacheFactory(fs::path baseDirectory, int maxSizeMB)
    : _baseDirectory(std::move(baseDirectory)), _maxSizeMB(maxSizeMB) {
    base::CreateFolders(_baseDirectory);
}

std::shared_ptr<ICache> FileCacheFactory::CreateCache(const std::string& name,
                                                      const std::string& encryptionKey) {
    auto cache = std::make_shared<FileCache>(_baseDirectory / name, _maxSizeMB);
    if (encryptionKey.empty()) return cache;
    return std::make_shared<EncryptedCache>(std::move(cache), encryptionKey);
}

}  // namespace platform
