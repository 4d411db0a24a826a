#pragma once

#include <string>
#include <vector>

/// Maps the system's language to one of the supported languages.
namespace ui::SystemLanguageConverter {

/// Returns the first supported code with the system's language, whatever its region, or
/// `defaultCode` if there is none. Chinese has more than one script, so its whole code must match.
std::string MatchSystemLanguageToIsoCode(const std::string& systemLanguage,
                                         const std::vector<std::string>& supportedCodes,
                                         const std::string& defaultCode);

}  // namespace ui::SystemLanguageConverter
