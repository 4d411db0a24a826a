/*
 * Turns a content folder into bundles and a catalog in which assets and bundles refer to each
 * other by index. Files are read and matched to bundles, sorted by name, and then reordered so
 * that references come first. Bundles and catalog are written from that final order, on which the
 * asset indices depend. A bundle's index is the position of its entry in the rules, so every step
 * must go through the rules in the same order.
 */
#include "engine/assets/PackAssets.h"

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/PackIcons.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using base::Json;

// `ReadContent` leaves `References` and `Bundles` empty; `Sorter` fills them when it places the
// asset.
struct Asset {
    std::string File, Text;
    size_t Bundle = 0;
    std::vector<std::string> Keys;
    std::vector<size_t> References;  // indices in the catalog
    std::set<size_t> Bundles;        // its own and those of its references
};

/// Returns the index of the first entry in `rules` that lists a prefix of the path, if there is
/// one.
std::optional<size_t> FindBundle(const Json& rules, const std::string& path) {
    size_t index = 0;
    for (const auto& [name, beginnings] : rules.items()) {
        for (const Json& each : beginnings) {
            // The first match wins, so a narrow prefix must be listed before a wider one: if entry
            // 0 has "models/" and entry 1 has "models/tree", then "models/tree.mesh.json" belongs
            // to 0.
            if (path.starts_with(each.get_ref<const std::string&>())) return index;
        }
        ++index;
    }
    return std::nullopt;
}

std::vector<std::string> KeysOf(const Json& rules, const std::string& file) {
    // Cuts at the first dot of the last path part, so dots in folder names stay:
    // "v1.2/home.scene.json" gives "v1.2/home". Without a slash, `npos` + 1 wraps to 0, and the
    // search starts at the beginning.
    const std::string path = file.substr(0, file.find('.', file.rfind('/') + 1));
    std::vector<std::string> keys;
    for (const auto& [beginning, address] : rules.at("addresses").items()) {
        if (!path.starts_with(beginning)) continue;
        // With the prefix "scenes/" and the address "Assets/Scenes/{}.norvu", the path
        // "scenes/home" gets the key "Assets/Scenes/home.norvu".
        const std::string key = base::ReplaceAll(address.get<std::string>(), "{}",
                                                 std::string_view(path).substr(beginning.size()));
        keys.push_back(base::ReplaceAll(key, "{name}", path.substr(path.rfind('/') + 1)));
        break;
    }
    for (const std::string& each : {path, file}) {
        // Avoids duplicates: without an extension, path and file are equal, and the address may
        // equal either of them.
        if (std::find(keys.begin(), keys.end(), each) == keys.end()) keys.push_back(each);
    }
    const Json& bundles = rules.at("bundles");
    const auto bundle = FindBundle(bundles, path);
    for (const auto& [label, parts] : rules.at("labels").items()) {
        const bool hasBundle = bundle && std::count(parts.begin(), parts.end(),
                                                    std::next(bundles.begin(), *bundle).key()) > 0;
        // Wraps the label's parts in an object with a single entry, so that `FindBundle` can test
        // them as prefixes. Any result means a match.
        if (hasBundle || FindBundle({{label, parts}}, path)) keys.push_back(label);
    }
    return keys;
}

/// Sorts the assets so that each comes after those that it refers to.
class Sorter {
public:
    explicit Sorter(std::vector<Asset> assets) : _assets(std::move(assets)) {
        for (size_t i = 0; i < _assets.size(); ++i) {
            // All keys must be known before the first asset is placed, since references may point
            // to later ones. `emplace` keeps the first asset for a shared key, so a reference to a
            // label means the first asset that has it.
            for (const std::string& key : _assets[i].Keys) _byKey.emplace(key, i);
        }
        for (size_t i = 0; i < _assets.size(); ++i) Place(i);
    }
    std::vector<Asset> Sorted;

private:
    // Converts to the largest `size_t`, which no real index reaches.
    static constexpr size_t BeingPlaced = -1;

    // Places the asset after its references, depth first, and returns its index in `Sorted`. If a
    // refers to b and b to c, `Sorted` becomes c, b, a, and placing a returns 2.
    size_t Place(size_t index) {
        if (const auto known = _places.find(index); known != _places.end()) {
            if (known->second != BeingPlaced) return known->second;
            throw base::FormatError(_assets[index].File + " is part of a circular reference");
        }
        // Must be set before the recursion: whoever meets this mark again has followed the
        // references back to an asset that is still waiting for them.
        _places[index] = BeingPlaced;
        Asset asset = _assets[index];
        asset.Bundles = {asset.Bundle};
        for (const size_t reference : ReferencesOf(index)) {
            asset.References.push_back(Place(reference));
            // Merges a copy, because `merge` takes the elements out of its argument. The set of
            // the placed reference is already complete, so bundles of indirect references are
            // included.
            asset.Bundles.merge(std::set(Sorted[asset.References.back()].Bundles));
        }
        Sorted.push_back(std::move(asset));
        return _places[index] = Sorted.size() - 1;
    }

    std::set<size_t> ReferencesOf(size_t index) const {
        const Asset& asset = _assets[index];
        std::set<size_t> references;
        if (!asset.File.ends_with(".json") && !asset.File.ends_with(".xml")) return references;
        const auto parts = base::Split(asset.Text, '"');
        // After splitting at quotation marks, the odd parts are the quoted ones: `{"a": "b"}`
        // gives `{`, `a`, `: `, `b` and `}`.
        for (size_t i = 1; i < parts.size(); i += 2) {
            // Documents refer to style sheets without the extension.
            for (const char* ending : {"", ".css"}) {
                const auto found = _byKey.find(std::string(parts[i]) + ending);
                // An asset may mention its own key; that doesn't count as a circle.
                if (found != _byKey.end() && found->second != index) {
                    references.insert(found->second);
                }
            }
        }
        return references;
    }

    const std::vector<Asset> _assets;
    std::map<std::string, size_t> _byKey;
    // From the index in `_assets` to the index in `Sorted`, or `BeingPlaced`.
    std::map<size_t, size_t> _places;
};

std::string ReadAssetFile(const fs::path& path) {
    std::string text = base::ReadFile(path);
    if (path.extension() != ".json") return text;
    try {
        // Parsed only to find errors while packing; the text itself is packed unchanged.
        base::ParseJson(text);
    } catch (const base::FormatError& error) {
        throw base::FormatError(path.string() + ": " + error.what());
    }
    return text;
}

void ReadContent(const fs::path& folder, const Json& rules, std::vector<Asset>& assets) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        // Relative to the given folder, so that files in `out/embedded` get paths such as
        // "pictures/NAME.ui.png", as if they were part of the content.
        const std::string file = entry.path().lexically_relative(folder).string();
        const auto bundle = FindBundle(rules.at("bundles"), file);
        if (!bundle || !entry.is_regular_file()) continue;
        assets.push_back({file, ReadAssetFile(entry.path()), *bundle, KeysOf(rules, file), {}, {}});
    }
}

Json WriteBundles(const std::vector<Asset>& assets, const Json& rules, const fs::path& out) {
    Json bundles = Json::array();
    for (const auto& [group, beginnings] : rules.at("bundles").items()) {
        std::map<std::string, std::string> files;
        for (const Asset& asset : assets) {
            // `bundles` has one element for each group done so far, so its size is the index of
            // the current group. A group without assets must still add its element, or later
            // indices would shift.
            if (asset.Bundle == bundles.size()) files[asset.File] = asset.Text;
        }
        const std::string bytes = Bundle::Pack(files);
        const std::string hash = Bundle::HashOf(bytes);
        const std::string name = group + "_assets_all_" + hash + ".bundle";
        const Json& shipped = rules.at("shipped");
        const bool isShipped = std::find(shipped.begin(), shipped.end(), group) != shipped.end();
        // The server also has the shipped bundles, for older versions of the app.
        base::WriteFile(out / "server" / name, bytes);
        if (isShipped) base::WriteFile(out / "app" / name, bytes);
        bundles.push_back(
            {{"name", name}, {"hash", hash}, {"size", bytes.size()}, {"shipped", isShipped}});
    }
    return bundles;
}

}  // namespace

void PackAssets(const fs::path& content, const fs::path& out) {
    const Json rules = base::ParseJson(base::ReadFile(content / "assets.json"));
    for (const char* folder : {"app", "server"}) {
        base::CreateFolders(out / folder);
        for (const auto& old : base::ListFiles(out / folder)) {
            // Bundle names contain a hash, so new bundles wouldn't overwrite those of an earlier
            // run.
            if (old.Path.extension() == ".bundle") base::DeleteFile(old.Path);
        }
    }
    std::vector<Asset> unsorted;
    ReadContent(content, rules, unsorted);
    if (fs::exists(content / "icons")) {
        const char* const home = std::getenv("HOME");
        // Must run before `out/embedded` is read below, since it writes the pictures and the style
        // sheet there. Without a home folder, the empty path turns the cache off.
        PackIcons(content / "icons", out / "embedded",
                  home ? fs::path(home) / ".cache/trov/pictures" : fs::path());
    }
    if (fs::exists(out / "embedded")) ReadContent(out / "embedded", rules, unsorted);
    // Directories are listed in no particular order. Sorting makes the catalog reproducible and
    // settles which asset is the first with a shared key.
    std::sort(unsorted.begin(), unsorted.end(),
              [](const Asset& a, const Asset& b) { return a.File < b.File; });
    const std::vector<Asset> assets = Sorter(std::move(unsorted)).Sorted;
    Json catalog{{"bundles", WriteBundles(assets, rules, out)}, {"assets", Json::array()}};
    for (const Asset& asset : assets) {
        std::vector<size_t> bundles{asset.Bundle};  // its own comes first
        for (const size_t other : asset.Bundles) {
            // An asset of bundle 2 that also needs 0 and 3 gets [2, 0, 3].
            if (other != asset.Bundle) bundles.push_back(other);
        }
        catalog["assets"].push_back({{"keys", asset.Keys},
                                     {"file", asset.File},
                                     {"bundles", bundles},
                                     {"references", asset.References}});
    }
    const std::string text = base::WriteJson(catalog);
    for (const char* folder : {"app", "server"}) {
        base::WriteFile(out / folder / "catalog.json", text);
        base::WriteFile(out / folder / "catalog.hash", Bundle::HashOf(text));
    }
}

}  // namespace engine
