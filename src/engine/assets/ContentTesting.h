#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "base/Files.h"
#include "base/Json.h"
#include "base/MainThread.h"
#include "base/TestFolder.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/PackAssets.h"
#include "localserver/ContentServer.h"

namespace engine {

/// Content for a test, packed and served.
class Content {
public:
    explicit Content(const std::filesystem::path& folder) { PackAssets(folder, _folder.Path()); }

    /// Of files by their paths, with a bundle for each folder. Some of those come with the app.
    explicit Content(const std::map<std::string, std::string>& files,
                     const std::vector<std::string>& shipped = {}) {
        base::Json rules{{"bundles", base::Json::object()},
                         {"shipped", shipped},
                         {"labels", base::Json::object()},
                         {"addresses", base::Json::object()}};
        for (const auto& [path, text] : files) {
            const std::string folder = path.substr(0, path.find('/'));
            rules["bundles"][folder] = {folder + "/"};
            base::WriteFile(_folder / "content" / path, text);
        }
        base::WriteFile(_folder / "content/assets.json", base::WriteJson(rules));
        PackAssets(_folder / "content", _folder.Path());
    }

    AssetSettings Settings() const { return {_folder / "app", Server.Url(""), _folder / "cache"}; }

    /// The path on the server of a folder's bundle.
    std::string BundleOf(const std::string& folder) const {
        for (const auto& file : base::ListFiles(_folder / "server")) {
            const std::string name = file.Path.filename();
            if (name.starts_with(folder + "_assets_")) return "/" + name;
        }
        return {};
    }
    std::string Read(const std::string& path) const {
        return base::ReadFile(_folder / ("server" + path));
    }
    /// Whole ones; what else has been left in the cache's folders counts too.
    size_t CachedBundles() const {
        return base::ListFiles(_folder / "cache/bundles").size() +
               base::ListFiles(_folder / "cache/bundles/incoming").size();
    }

private:
    const base::TestFolder _folder;

public:
    localserver::ContentServer Server{_folder / "server"};
};

/// Runs frames until the task is done.
template <class T>
T Await(const base::Task<T>& task) {
    while (!task.IsDone()) base::MainThread::RunFrame();
    return task.Get();
}

}  // namespace engine
