/*
 * Packs test content with PackAssets and gives tests the settings to load it from a local server.
 * Content made from a folder shares one packed copy per program through Packed, while content made
 * from a list of files is packed into its own temporary folder.
 */
#include "engine/assets/ContentTesting.h"

#include "base/Files.h"
#include "base/Json.h"
#include "engine/assets/PackAssets.h"

namespace engine {

static const std::filesystem::path& Packed(const std::filesystem::path& content) {
    static std::map<std::filesystem::path, base::TestFolder> packed;
    // Creates a temporary folder only for new content. Entries of a std::map don't move, so the
    // returned path stays valid when others are added.
    const auto [folder, isNew] = packed.try_emplace(content);
    if (isNew) PackAssets(content, folder->second.Path());
    return folder->second.Path();
}

const std::filesystem::path& PackedContent() { return Packed("content"); }

// _packed is declared before Server, so the server is already given the shared folder.
Content::Content(const std::filesystem::path& folder) : _packed(Packed(folder)) {}

Content::Content(const std::map<std::string, std::string>& files,
                 const std::vector<std::string>& shipped) {
    base::Json rules{{"bundles", base::Json::object()},
                     {"shipped", shipped},
                     {"labels", base::Json::object()},
                     {"addresses", base::Json::object()}};
    for (const auto& [path, text] : files) {
        const std::string folder = path.substr(0, path.find('/'));
        // Files in the same folder just set the same rule again.
        rules["bundles"][folder] = {folder + "/"};
        base::WriteFile(_folder / "content" / path, text);
    }
    base::WriteFile(_folder / "content/assets.json", base::WriteJson(rules));
    // Server was constructed before this body ran, so its folder is filled only now.
    PackAssets(_folder / "content", _folder.Path());
}

AssetSettings Content::Settings() const {
    // The cache is in this object's own folder even if the packed content is shared, so tests
    // don't find each other's downloads.
    return {_packed / "app", Server.Url(""), _folder / "cache"};
}

std::string Content::BundleOf(const std::string& folder) const {
    for (const auto& file : base::ListFiles(_packed / "server")) {
        const std::string name = file.Path.filename();
        // The suffix keeps similar names apart: "hero" doesn't match "heroes_assets_all.bundle".
        // The result starts with a slash, as Read expects.
        if (name.starts_with(folder + "_assets_")) return "/" + name;
    }
    return {};
}

std::string Content::Read(const std::string& path) const {
    return base::ReadFile(_packed / ("server" + path));
}

size_t Content::CachedBundles() const {
    return base::ListFiles(_folder / "cache/bundles").size() +
           base::ListFiles(_folder / "cache/bundles/incoming").size();
}

}  // namespace engine
