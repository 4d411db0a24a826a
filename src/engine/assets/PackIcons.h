#pragma once

#include <filesystem>

namespace engine {

/// Paints the SVG files below `icons`, as "pictures/NAME.ui.png" in `out`. "styles/icons.css" there
/// gives each a style class of its name. Throws `FormatError` for what is no SVG file.
///
/// A group in a file, `<g id="NAME" data-alone="X Y WIDTH HEIGHT">`, becomes a picture by itself too,
/// of that part of the drawing or beyond it.
///
/// Painting takes long. What was painted once is kept in the folder `cache`, where there is one,
/// and taken from there until the file or one that it shows becomes another.
void PackIcons(const std::filesystem::path& icons, const std::filesystem::path& out,
               const std::filesystem::path& cache = {});

}  // namespace engine
