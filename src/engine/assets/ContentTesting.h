#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "base/TestFolder.h"
#include "engine/assets/AssetSystem.h"
#include "localserver/ContentServer.h"

namespace engine {

/// The program's own content, packed once in each test program.
const std::filesystem::path& PackedContent();

/// Content for a test, packed and served.
class Content {
public:
    /// The program's own is "content".
    explicit Content(const std::filesystem::path& folder);

    /// Of files by their paths, with a bundle for each folder. Some of those come with the app.
    explicit Content(const std::map<std::string, std::string>& files,
                     const std::vector<std::string>& shipped = {});

    AssetSettings Settings() const;

    /// The path on the server of a folder's bundle.
    std::string BundleOf(const std::string& folder) const;
    /// What the server has at the path.
    std::string Read(const std::string& path) const;
    /// Whole ones; what else has been left in the cache's folders counts too.
    size_t CachedBundles() const;

private:
    const base::TestFolder _folder;
    const std::filesystem::path _packed = _folder.Path();

public:
    localserver::ContentServer Server{_packed / "server"};
};

}  // namespace engine
