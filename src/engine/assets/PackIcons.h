#pragma once

#include <filesystem>

namespace engine {

/// Renders the SVG files below `icons` to "pictures/NAME.ui.png" in `out`, and writes
/// "styles/icons.css" there, which defines a style class of the same name for each picture. Throws
/// `FormatError` if a file isn't valid SVG.
///
/// A file may refer to other files of its folder, or to parts of them, and these may do the same.
///
/// Rendering is slow. If there is a folder `cache`, pictures are stored there and reused until the
/// file, or one that it refers to, changes.
void PackIcons(const std::filesystem::path& icons, const std::filesystem::path& out,
               const std::filesystem::path& cache = {});

}  // namespace engine
