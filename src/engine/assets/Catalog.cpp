/*
 * Parses the catalog's JSON into a graph of locations and looks up assets by key. Parse reads the
 * bundles first, since assets name them by index, and then the assets, which name earlier assets
 * in the same way. The graph consists of raw pointers into the catalog's own _locations, so it
 * lives exactly as long as the catalog; Locate therefore returns pointers that share ownership of
 * it.
 */
#include "engine/assets/Catalog.h"

#include "base/Exception.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/assets/Bundle.h"

namespace engine {

using base::Json;

namespace {

// The name is appended to the server's URL and to the local folder, so a slash or ".." could lead
// out of both.
bool IsFileName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." && name.find('/') == name.npos &&
           name.find('\0') == name.npos;
}

bool IsThere(const std::filesystem::path& path, const BundleOptions& version) {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    // The size is compared first, so that a file of the wrong length is never hashed. A missing
    // file sets the error code and counts as not there.
    return !error && size == static_cast<std::uintmax_t>(version.BundleSize) &&
           Bundle::HashOf(base::MappedFile(path).Bytes()) == version.Hash;
}

}  // namespace

// Also matches "https". The view's substr copes with ids shorter than four characters.
bool AssetLocation::IsRemote() const {
    return base::EqualsIgnoreCase(std::string_view(InternalId).substr(0, 4), "http");
}

std::shared_ptr<const Catalog> Catalog::Parse(std::string_view text, std::string hash,
                                              std::filesystem::path file, const std::string& url,
                                              const std::filesystem::path& folder) {
    auto catalog = std::make_shared<Catalog>();
    catalog->_hash = std::move(hash);
    catalog->_file = std::move(file);
    try {
        const Json json = base::ParseJson(text);
        auto& bundles = catalog->_bundles;
        std::vector<const AssetLocation*> assets;
        for (const Json& each : json.at("bundles")) {
            const auto name = each.at("name").get<std::string>();
            if (!IsFileName(name))
                throw base::FormatError("Catalog: a bundle's name must not be a path");
            // A deque doesn't move its elements when it grows at the end, so this reference and
            // the pointers stored below stay valid.
            AssetLocation& bundle = catalog->_locations.emplace_back();
            bundle.InternalId = url + "/" + name;
            bundle.Keys = {name};
            bundle.Options = {name, each.at("hash").get<std::string>(),
                              static_cast<std::int64_t>(base::ReadSize(each.at("size")))};
            bundles.push_back(&bundle);
            if (!each.at("shipped").get<bool>()) continue;
            if (IsThere(folder / name, *bundle.Options)) {
                // Replacing the URL with a path is what makes IsRemote false. An outdated bundle
                // keeps its URL and is fetched from the server like any other.
                bundle.InternalId = folder / name;
            } else {
                catalog->_outdated.push_back(&bundle);
            }
        }
        for (const Json& each : json.at("assets")) {
            AssetLocation& asset = catalog->_locations.emplace_back();
            asset.InternalId = each.at("file").get<std::string>();
            for (const Json& index : each.at("bundles")) {
                // The order matters: LoadAssetOperation fetches the first dependency as the bundle
                // that contains the asset. An index past the end throws out_of_range, which
                // becomes a FormatError below.
                asset.Dependencies.push_back(bundles.at(base::ReadSize(index)));
            }
            if (asset.Dependencies.empty())
                throw base::FormatError("Catalog: an asset without a bundle");
            // Only assets that come earlier can be referenced, so that none can refer to itself.
            for (const Json& index : each.at("references")) {
                asset.References.push_back(assets.at(base::ReadSize(index)));
            }
            asset.Keys = each.at("keys").get<std::vector<std::string>>();
            if (asset.Keys.empty()) throw base::FormatError("Catalog: an asset without keys");
            for (const std::string& key : asset.Keys) catalog->_keys[key].push_back(&asset);
            // Added only after its references were read. The third asset can thus name 0 or 1,
            // while 2 is still out of range, so references can't form a cycle.
            assets.push_back(&asset);
        }
    } catch (const Json::exception& error) {
        throw base::FormatError(std::string("Catalog: ") + error.what());
    } catch (const std::out_of_range&) {
        throw base::FormatError("Catalog: no such bundle or asset");
    }
    return catalog;
}

std::vector<LocationPtr> Catalog::Locate(std::string_view key) const {
    std::vector<LocationPtr> locations;
    const auto found = _keys.find(key);
    if (found == _keys.end()) return locations;
    for (const AssetLocation* each : found->second) {
        // Shares the catalog's reference count but points at the location, so holding any result
        // keeps the entire catalog. This needs a catalog that is owned by a shared_ptr, as Parse
        // returns it.
        locations.emplace_back(shared_from_this(), each);
    }
    return locations;
}

}  // namespace engine
