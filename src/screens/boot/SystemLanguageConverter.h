#pragma once

#include <string>
#include <vector>

/// Finds the player's language among those that there are.
namespace ui::SystemLanguageConverter {

/// The first code in the system's language, wherever it is spoken; the default where there is none.
/// Chinese is written in several ways: there the whole code must be the same.
std::string MatchSystemLanguageToIsoCode(const std::string& systemLanguage,
                                         const std::vector<std::string>& supportedCodes,
                                         const std::string& defaultCode);

}  // namespace ui::SystemLanguageConverter
