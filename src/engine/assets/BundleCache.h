#pragma once

#include <filesystem>
#include <memory>
#include <span>
#include <string>

#include "engine/assets/Catalog.h"

namespace engine {

/// Stores the fetched bundles as files that are named after bundle and version. Only complete and
/// verified bundles get such a name. Can be used on any thread.
class BundleCache {
public:
    explicit BundleCache(std::filesystem::path folder);

    const std::filesystem::path& Folder() const { return _folder; }

    bool Contains(const BundleOptions& version) const;
    std::filesystem::path PathOf(const BundleOptions& version) const;

    /// Returns a path for a bundle that is being fetched, on the same file system as the cache. If
    /// the program ends before the transfer, the next start deletes the file.
    std::filesystem::path NewIncomingFile() const;
    /// Moves a fetched bundle into the cache. If its size or hash differs from `version`, deletes
    /// the file and throws `FormatError`.
    void Adopt(const std::filesystem::path& incoming, const BundleOptions& version) const;

    void Remove(const BundleOptions& version) const;
    /// Deletes the bundle only if it is damaged: an intact one may have replaced it meanwhile.
    void RemoveDamaged(const BundleOptions& version) const;
    /// Deletes all files that none of these catalogs would have fetched.
    void KeepOnly(std::span<const std::shared_ptr<const Catalog>> catalogs) const;

private:
    const std::filesystem::path _folder;
};

}  // namespace engine
