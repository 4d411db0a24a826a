#pragma once

#include <string>
#include <string_view>

namespace ui {

/// Returns the English text for an id, or an empty string if there is none. The texts are compiled
/// into the program from `content/strings/en-US.txt`.
std::string EnglishText(std::string_view id);

/// A text of the client's own screens. Each conversion to a string looks it up in the player's
/// language. Without a translation, or until the language has been loaded, it gives the English
/// text.
struct Text {
    std::string_view Id;
    /// Set only if the English text differs from the usual one for this id.
    std::string_view English = {};
    std::string (*Change)(std::string_view) = nullptr;

    operator std::string() const;
};

namespace StringsBase {

/// Returns the text for an id in the player's language, or the fallback if there is none. A string
/// that isn't an id is returned unchanged. If there is no fallback either, the result is "MISSING:
/// ID_...".
std::string GetString(const std::string& stringId, const std::string& fallback = {});

/// Returns whether ids without a translation are shown as missing in spite of their fallbacks. To
/// enable this for debugging, set the preference "debug_show_missing_strings" to 1. It is read only
/// once.
bool ShowMissingStrings();
void ResetShowMissingStrings();

}  // namespace StringsBase

namespace FTELocalization {

/// Returns the text for an id in a tutorial's script, or the id itself.
inline std::string LocalizeDynamicText(const std::string& id) {
    return StringsBase::GetString(id, id);
}

}  // namespace FTELocalization
}  // namespace ui
