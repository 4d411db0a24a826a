#pragma once

#include <string>

namespace ui {

/// Joins a label and its value with a colon, as is usual in the player's language.
std::string Labeled(const std::string& label, const std::string& value);
/// Returns "300 Coins". In some languages, the number comes last.
std::string Counted(const std::string& number, const std::string& what);
/// Returns "3 × Comic Strip", which needs no plural.
std::string Times(const std::string& number, const std::string& what);

}  // namespace ui
