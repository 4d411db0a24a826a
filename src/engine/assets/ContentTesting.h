#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "base/TestFolder.h"
#include "engine/assets/AssetSystem.h"
#include "localserver/ContentServer.h"

namespace engine {

/// Returns the folder of the program's own content, which is packed once in each test program.
const std::filesystem::path& PackedContent();

/// Content for a test, packed and available from a local server.
class Content {
public:
    /// Packs a folder, once in each test program. The program's own content is in "content".
    explicit Content(const std::filesystem::path& folder);

    /// Packs files, given by their paths, with one bundle for each folder. The bundles of the
    /// folders in `shipped` come with the app.
    explicit Content(const std::map<std::string, std::string>& files,
                     const std::vector<std::string>& shipped = {});

    AssetSettings Settings() const;

    /// Returns the server's path of a folder's bundle.
    std::string BundleOf(const std::string& folder) const;
    /// Returns the contents of the server's file at `path`.
    std::string Read(const std::string& path) const;
    /// Returns the number of bundles in the cache. Anything else that is left in its folders counts
    /// too.
    size_t CachedBundles() const;

private:
    const base::TestFolder _folder;
    const std::filesystem::path _packed = _folder.Path();

public:
    localserver::ContentServer Server{_packed / "server"};
};

}  // namespace engine
