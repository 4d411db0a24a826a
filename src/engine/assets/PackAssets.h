#pragma once

#include <filesystem>

namespace engine {

/// Packs a folder of content into bundles with a catalog, as described in its `assets.json`:
///
///     {"bundles": {"home": ["scenes/home", "models/"], ...},
///      "shipped": ["boot"],
///      "labels": {"DownloadHome": ["scenes/home"]},
///      "addresses": {"scenes/": "Assets/Scenes/{}.norvu"}}
///
/// In an address, "{}" stands for the rest of the path and "{name}" for its last part.
///
/// A file belongs to the first bundle that lists a prefix of its path; files without a bundle are
/// left out. The keys of an asset are its address, if "addresses" has a prefix of its path, the
/// path with and without extensions, and its labels, which list bundles or path prefixes. An asset
/// refers to all assets whose keys appear between quotation marks in its text. Icons are rendered
/// to pictures (see `PackIcons`). Files that other packers have left in `out/embedded` are packed
/// too.
///
/// `out/app` gets the shipped bundles, `out/server` all bundles, and both get the catalog. Throws a
/// `FormatError` that names the file if an asset isn't valid JSON or refers to itself in a circle.
void PackAssets(const std::filesystem::path& content, const std::filesystem::path& out);

}  // namespace engine
