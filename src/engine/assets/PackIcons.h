#pragma once

#include <filesystem>

namespace engine {

/// Paints the SVG files below `icons`, as "pictures/NAME.ui.png" in `out`. "styles/icons.css" there
/// gives each a style class of its name. Throws `FormatError` for what is no SVG file.
///
/// A file may show others of its folder; what those show in turn isn't painted.
///
/// Painting takes long. What was painted once is kept in the folder `cache`, where there is one,
/// and taken from there until the file or one that it shows becomes another.
void PackIcons(const std::filesystem::path& icons, const std::filesystem::path& out,
               const std::filesystem::path& cache = {});

}  // namespace engine
