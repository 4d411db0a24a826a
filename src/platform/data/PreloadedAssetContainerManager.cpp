/*
 * Copies the assets of a subject into a map sorted by id and answers lookups from it without
 * waiting.
 */
#include "platform/data/PreloadedAssetContainerManager.h"

#include "base/Operators.h"
#include "platform/core/Root.h"

namespace platform {

namespace {

constexpr std::string_view scheme = "zek://";

}  // namespace

base::Task<> PreloadedAssetContainerManager::PreloadAll() {
    const auto hold = Hold();
    // If the root closes first, this throws, and the map and the flag keep their earlier state.
    const auto assets = co_await base::FirstAsync(AssetsSubject().All(), Root().Closing());
    _loaded.clear();
    for (const Asset& asset : assets) _loaded[asset.Id.Id()] = asset.Value;
    _isPreloaded = true;
}

std::vector<std::string> PreloadedAssetContainerManager::GetAssetPaths(
    const std::string& path) const {
    // The slash keeps "abilities" itself and "abilitiesx/kick" out of the results for "abilities".
    const std::string prefix = path + "/";
    std::vector<std::string> paths;
    // Keys with the same prefix are neighbours in a sorted map, so the scan can stop at the first
    // mismatch.
    for (auto item = _loaded.lower_bound(prefix);
         item != _loaded.end() && item->first.starts_with(prefix); ++item) {
        paths.push_back(std::string(scheme) + item->first);
    }
    return paths;
}

IAssetContainer::AssetPtr PreloadedAssetContainerManager::Load(const std::string& path) const {
    const auto found = _loaded.find(path.starts_with(scheme) ? path.substr(scheme.size()) : path);
    return found == _loaded.end() ? nullptr : found->second;
}

}  // namespace platform
