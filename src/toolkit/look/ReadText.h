#pragma once

#include <string_view>
#include <vector>

#include "toolkit/look/Geometry.h"

/// Parts of texts in which markup and sheets say values.
namespace toolkit {

/// The parts of a text between blanks (and commas).
std::vector<std::string_view> Words(std::string_view text);
/// A number and the unit behind it, such as "50%" or "0.2s".
bool ParseNumber(std::string_view text, float& number, std::string_view& unit);
/// "#rgb", "#rrggbb", "#rrggbbaa", "rgb(…)", "rgba(…)" or a common colour's name.
bool ParseColor(std::string_view text, Color& color);

}  // namespace toolkit
