#pragma once

#include <filesystem>

namespace engine {

/// Paints the SVG files below `icons`, as "pictures/NAME.ui.png" in `out`. "styles/icons.css" there
/// gives each a style class of its name. Throws `FormatError` for what is no SVG file.
void PackIcons(const std::filesystem::path& icons, const std::filesystem::path& out);

}  // namespace engine
