/*
 * Keeps bundles in a folder under names made of bundle name and hash. A transfer writes to a path
 * from `NewIncomingFile`, and `Adopt` then verifies the file and renames it, so that readers never
 * see a partial bundle under its final name. The object's only state is the folder's path, so
 * several programs can share the files.
 */
#include "engine/assets/BundleCache.h"

#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <set>

#include "base/Exception.h"
#include "base/Files.h"
#include "engine/assets/Bundle.h"

namespace engine {

BundleCache::BundleCache(std::filesystem::path folder) : _folder(std::move(folder)) {
    base::CreateFolders(_folder / "incoming");
    // Each file name begins with the id of the process that is fetching the file.
    for (const auto& left : base::ListFiles(_folder / "incoming")) {
        const int program = std::atoi(left.Path.filename().c_str());
        // `atoi` gives 0 for a name without a number, and `kill` with 0 would address the own
        // process group. Signal 0 only tests for existence, and `EPERM` means that the process
        // exists but belongs to someone else.
        const bool isRunning = program > 0 && (kill(program, 0) == 0 || errno == EPERM);
        if (!isRunning) base::DeleteFile(left.Path);
    }
}

bool BundleCache::Contains(const BundleOptions& version) const {
    std::error_code error;
    const auto size = std::filesystem::file_size(PathOf(version), error);
    // Compares only the size, which is cheap. A file with altered content still counts as present.
    return !error && size == static_cast<std::uintmax_t>(version.BundleSize);
}

std::filesystem::path BundleCache::PathOf(const BundleOptions& version) const {
    // The catalog comes from a server: its names must not lead out of the folder.
    std::string name = version.BundleName + "." + version.Hash;
    // For example, "ui/a" with the hash "12" becomes "ui_a.12".
    std::replace(name.begin(), name.end(), '/', '_');
    return _folder / name;
}

std::filesystem::path BundleCache::NewIncomingFile() const {
    // Shared by all caches of the process, so that two of them can't choose the same name.
    static std::atomic<int> count = 0;
    return _folder / "incoming" / (std::to_string(getpid()) + "-" + std::to_string(++count));
}

void BundleCache::Adopt(const std::filesystem::path& incoming, const BundleOptions& version) const {
    std::int64_t size = 0;
    bool isWhole = false;
    {
        // The block ends the mapping before the file is renamed or deleted.
        const base::MappedFile file(incoming);
        size = static_cast<std::int64_t>(file.Bytes().size());
        isWhole = size == version.BundleSize && Bundle::HashOf(file.Bytes()) == version.Hash;
    }
    if (isWhole) return base::RenameFile(incoming, PathOf(version));
    base::DeleteFile(incoming);
    throw base::FormatError("checksum mismatch in " + std::to_string(size) + " of " +
                            std::to_string(version.BundleSize) + " bytes");
}

void BundleCache::Remove(const BundleOptions& version) const { base::DeleteFile(PathOf(version)); }

void BundleCache::RemoveDamaged(const BundleOptions& version) const {
    if (!Contains(version)) return;
    const auto bytes = base::ReadFileIfThere(PathOf(version));
    if (bytes && Bundle::HashOf(*bytes) != version.Hash) Remove(version);
}

void BundleCache::KeepOnly(std::span<const std::shared_ptr<const Catalog>> catalogs) const {
    std::set<std::filesystem::path> kept;
    for (const auto& catalog : catalogs) {
        for (const AssetLocation* bundle : catalog->Bundles()) {
            if (bundle->IsRemote()) kept.insert(PathOf(*bundle->Options));
        }
    }
    for (const auto& file : base::ListFiles(_folder)) {
        if (!kept.contains(file.Path)) base::DeleteFile(file.Path);
    }
}

}  // namespace engine
