/*
 * Turns an id into the text to show. A `Text` first finds its English text, then `GetString`
 * prefers a translation to it, and `Change`, if set, is applied to whichever was chosen.
 */
#include "ui/core/strings/Text.h"

#include <map>
#include <optional>

#include "base/Text.h"
#include "engine/device/Preferences.h"
#include "platform/localization/ClientStringsManager.h"

namespace ui {

extern const std::string_view EnglishTexts;  // made of the file by the build

std::string EnglishText(std::string_view id) {
    // Built once, on the first call. The map's views point into `EnglishTexts`.
    static const auto texts = [] {
        std::map<std::string_view, std::string_view> texts;
        for (const std::string_view line : base::Split(EnglishTexts, '\n')) {
            const size_t equals = line.find(" = ");
            if (line.starts_with('#') || equals == line.npos) continue;
            // Only the first " = " splits the line, so a text may contain another. If an id is
            // repeated, its first line wins.
            texts.emplace(line.substr(0, equals), line.substr(equals + 3));
        }
        return texts;
    }();
    const auto found = texts.find(id);
    // A text takes one line of the file, so a line break within it is written as \n.
    return found == texts.end() ? "" : base::ReplaceAll(found->second, "\\n", "\n");
}

Text::operator std::string() const {
    auto text = StringsBase::GetString(std::string(Id),
                                       English.empty() ? EnglishText(Id) : std::string(English));
    return Change ? Change(text) : text;
}

namespace StringsBase {
namespace {
std::optional<bool> showMissingStrings;
}

std::string GetString(const std::string& stringId, const std::string& fallback) {
    using platform::ClientStringsManager;
    if (!ClientStringsManager::IsInitialized()) return fallback.empty() ? stringId : fallback;
    const auto& strings = ClientStringsManager::Instance();
    if (const auto found = strings.TryGetStringForID(stringId)) return *found;
    // Without a fallback the preference isn't read, as the id is shown as missing in any case.
    return fallback.empty() || ShowMissingStrings() ? strings.GetStringForID(stringId) : fallback;
}

bool ShowMissingStrings() {
    if (!showMissingStrings) {
        showMissingStrings = engine::Preferences::GetInt("debug_show_missing_strings") == 1;
    }
    return *showMissingStrings;
}

void ResetShowMissingStrings() { showMissingStrings.reset(); }

}  // namespace StringsBase
}  // namespace ui
