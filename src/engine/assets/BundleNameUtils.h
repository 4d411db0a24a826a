#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/Catalog.h"

namespace engine {

/// What is read off the names and URLs of bundles.
namespace BundleNameUtils {

/// The file's name, with the first digits of its hash only.
std::string DisplayName(const AssetLocation& bundle);
std::string ShortenBundleHash(std::string_view fileName);

/// "heroes" of "heroes_assets_all_0123456.bundle"; "(ungrouped)" without a group.
std::string GroupKey(std::string_view displayName);

/// The file that a URL asks for: the query's "path=", or what follows the last "/".
std::string RequestFileName(std::string_view url);

/// What follows "release_by_badge/" and "environments/" in a bundle's URL.
std::optional<std::string> TryGetBadge(const AssetLocation& bundle);
std::optional<std::string> TryGetEnvironment(const AssetLocation& bundle);

}  // namespace BundleNameUtils
}  // namespace engine
