#pragma once

#include <filesystem>

namespace engine {

/// Makes a catalog and bundles out of a folder of content, as its `assets.json` says:
///
///     {"bundles": {"home": ["scenes/home", "models/"], ...},
///      "shipped": ["boot"],
///      "labels": {"DownloadHome": ["scenes/home"]},
///      "addresses": {"scenes/": "Assets/Scenes/{}.norvu"}}
///
/// In an address "{}" stands for the rest of the path, and "{name}" for its last part.
///
/// A file belongs to the first bundle that names the beginning of its path; other files are left
/// out. An asset's keys are its address, if there is one for the beginning of its path, the path
/// with and without endings, and its labels, which name bundles or beginnings of paths. It refers
/// to what its text names between quotation marks. Icons become pictures (`PackIcons`). What other
/// kinds of content have left in `out/embedded` is packed too.
///
/// `out/app` gets the shipped bundles, `out/server` the others, and both the catalog. Throws
/// `FormatError` when assets refer to each other in a circle.
void PackAssets(const std::filesystem::path& content, const std::filesystem::path& out);

}  // namespace engine
