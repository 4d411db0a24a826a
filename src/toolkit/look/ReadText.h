#pragma once

#include <string_view>
#include <vector>

#include "toolkit/look/Geometry.h"

/// Functions that parse values in markup and style sheets.
namespace toolkit {

/// Splits a text at spaces and commas.
std::vector<std::string_view> Words(std::string_view text);
/// Parses a number with its unit, such as "50%" or "0.2s".
bool ParseNumber(std::string_view text, float& number, std::string_view& unit);
/// Parses "#rgb", "#rrggbb", "#rrggbbaa", "rgb(…)", "rgba(…)" or the name of a common color.
bool ParseColor(std::string_view text, Color& color);

}  // namespace toolkit
