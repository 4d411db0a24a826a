/*
 * Picks a supported language by comparing codes in lower case: "de-AT" finds "de-DE", but "zh-TW"
 * doesn't find "zh-Hant".
 */
#include "screens/boot/SystemLanguageConverter.h"

#include <algorithm>

#include "base/Text.h"

namespace ui::SystemLanguageConverter {

std::string MatchSystemLanguageToIsoCode(const std::string& systemLanguage,
                                         const std::vector<std::string>& supportedCodes,
                                         const std::string& defaultCode) {
    const std::string system = base::ToLowerAscii(systemLanguage);
    // Without a hyphen `find` returns `npos` and the whole code is kept, so "en_US" doesn't match
    // "en".
    const std::string language = system.substr(0, system.find('-'));
    if (language.empty()) return defaultCode;
    const auto found = std::ranges::find_if(supportedCodes, [&](const std::string& supported) {
        const std::string code = base::ToLowerAscii(supported);
        return language == "zh" ? code == system : code.substr(0, code.find('-')) == language;
    });
    return found == supportedCodes.end() ? defaultCode : *found;
}

}  // namespace ui::SystemLanguageConverter
