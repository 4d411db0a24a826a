#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct BundleOptions {
    std::string BundleName;
    std::string Hash;  ///< 32 hexadecimal digits
    std::int64_t BundleSize = 0;
};

/// Tells where to find a bundle or an asset. Locations belong to their catalog, which a
/// `LocationPtr` keeps alive.
struct AssetLocation {
    /// The URL or path of a bundle, or the name of an asset's file in its bundle.
    std::string InternalId;
    std::vector<std::string> Keys;  ///< first the address of an asset, or the name of a bundle
    /// For an asset, all bundles that it needs, its own first.
    std::vector<const AssetLocation*> Dependencies;
    std::vector<const AssetLocation*> References;  ///< for an asset, those that it refers to
    std::optional<BundleOptions> Options;          ///< only for bundles

    const std::string& PrimaryKey() const { return Keys.front(); }
    /// False for a bundle that came with the app.
    bool IsRemote() const;
};
using LocationPtr = std::shared_ptr<const AssetLocation>;

/// The available assets, by key. An asset's address, its GUID and its labels are all keys. The
/// catalog is read from a file that `PackAssets` writes. Can be used on any thread.
class Catalog : public std::enable_shared_from_this<Catalog> {
public:
    using KeyMap = std::map<std::string, std::vector<const AssetLocation*>, std::less<>>;

    /// Reads a catalog whose bundles are all on the server at `url`. Bundles that came with the app
    /// are taken from `folder` if it has the version that the catalog asks for. Throws
    /// `FormatError`.
    static std::shared_ptr<const Catalog> Parse(std::string_view json, std::string hash,
                                                std::filesystem::path file, const std::string& url,
                                                const std::filesystem::path& folder);

    const std::string& LocalHash() const { return _hash; }
    /// The file that the catalog was read from; empty if there was none.
    const std::filesystem::path& Location() const { return _file; }
    const KeyMap& Keys() const { return _keys; }
    const std::vector<const AssetLocation*>& Bundles() const { return _bundles; }
    /// The bundles that ship with the app, but that this app has in another version.
    const std::vector<const AssetLocation*>& Outdated() const { return _outdated; }

    /// Returns an empty list for an unknown key.
    std::vector<LocationPtr> Locate(std::string_view key) const;

private:
    std::string _hash;
    std::filesystem::path _file;
    std::deque<AssetLocation> _locations;
    std::vector<const AssetLocation*> _bundles, _outdated;
    KeyMap _keys;
};

}  // namespace engine
