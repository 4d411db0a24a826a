#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/Catalog.h"

namespace engine {

/// Extracts information from the names and URLs of bundles.
namespace BundleNameUtils {

/// Returns the file name with only the first 7 digits of its hash.
std::string DisplayName(const AssetLocation& bundle);
std::string ShortenBundleHash(std::string_view fileName);

/// Returns the group in a bundle's name, such as "heroes" for "heroes_assets_all_0123456.bundle",
/// or "(ungrouped)" if there is none.
std::string GroupKey(std::string_view displayName);

/// Returns the file that a URL requests: the value of "path=" in the query, or the part after the
/// last "/".
std::string RequestFileName(std::string_view url);

/// These return the part of the path that follows "release_by_badge/" or "environments/" in a
/// bundle's URL.
std::optional<std::string> TryGetBadge(const AssetLocation& bundle);
std::optional<std::string> TryGetEnvironment(const AssetLocation& bundle);

}  // namespace BundleNameUtils
}  // namespace engine
