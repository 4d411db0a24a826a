#pragma once

#include <string>

namespace ui {

/// Joins a label and its value with a colon, as is usual in the player's language.
std::string Labeled(const std::string& label, const std::string& value);

}  // namespace ui
