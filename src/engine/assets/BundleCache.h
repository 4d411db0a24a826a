#pragma once

#include <filesystem>
#include <memory>
#include <span>
#include <string>

#include "engine/assets/Catalog.h"

namespace engine {

/// The bundles that were fetched, as files whose names tell bundle and version. Only whole and
/// checked ones have such a name. Any thread.
class BundleCache {
public:
    explicit BundleCache(std::filesystem::path folder);

    const std::filesystem::path& Folder() const { return _folder; }

    bool Contains(const BundleOptions& version) const;
    std::filesystem::path PathOf(const BundleOptions& version) const;

    /// The place for a bundle that is on its way: on the same file system. What a program leaves
    /// there goes at the next start.
    std::filesystem::path NewIncomingFile() const;
    /// Takes a bundle over from such a place. Throws `FormatError`, and deletes the file, when it
    /// has another size or other bytes than the version.
    void Adopt(const std::filesystem::path& incoming, const BundleOptions& version) const;

    void Remove(const BundleOptions& version) const;
    /// Leaves a sound one, which may have come meanwhile.
    void RemoveDamaged(const BundleOptions& version) const;
    /// Deletes all that none of these catalogs would have fetched.
    void KeepOnly(std::span<const std::shared_ptr<const Catalog>> catalogs) const;

private:
    const std::filesystem::path _folder;
};

}  // namespace engine
