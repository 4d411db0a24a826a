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

/// Where a bundle or an asset is found. It lives as long as its catalog; `LocationPtr` keeps that.
struct AssetLocation {
    std::string InternalId;         ///< a bundle's URL or path, an asset's file in its bundle
    std::vector<std::string> Keys;  ///< its address or, of a bundle, its name comes first
    std::vector<const AssetLocation*> Dependencies;  ///< of an asset: all bundles, its own first
    std::vector<const AssetLocation*> References;    ///< of an asset: those that it points to
    std::optional<BundleOptions> Options;            ///< of a bundle

    const std::string& PrimaryKey() const { return Keys.front(); }
    /// Otherwise it came with the app.
    bool IsRemote() const;
};
using LocationPtr = std::shared_ptr<const AssetLocation>;

/// What there is to load, by key: an asset's address, its GUID and its labels are all keys of it.
/// Read from a file that the packing tool writes, see `PackAssets`. Any thread.
class Catalog : public std::enable_shared_from_this<Catalog> {
public:
    using KeyMap = std::map<std::string, std::vector<const AssetLocation*>, std::less<>>;

    /// The server at `url` has all bundles. Those that came with the app are read from `folder`,
    /// if they are there in the catalog's version. Throws `FormatError`.
    static std::shared_ptr<const Catalog> Parse(std::string_view json, std::string hash,
                                                std::filesystem::path file, const std::string& url,
                                                const std::filesystem::path& folder);

    const std::string& LocalHash() const { return _hash; }
    /// The file that it was read from; empty when there was none.
    const std::filesystem::path& Location() const { return _file; }
    const KeyMap& Keys() const { return _keys; }
    /// All bundles.
    const std::vector<const AssetLocation*>& Bundles() const { return _bundles; }
    /// The bundles that every app has from the start, but this one in another version.
    const std::vector<const AssetLocation*>& Outdated() const { return _outdated; }

    /// Empty for an unknown key.
    std::vector<LocationPtr> Locate(std::string_view key) const;

private:
    std::string _hash;
    std::filesystem::path _file;
    std::deque<AssetLocation> _locations;
    std::vector<const AssetLocation*> _bundles, _outdated;
    KeyMap _keys;
};

}  // namespace engine
