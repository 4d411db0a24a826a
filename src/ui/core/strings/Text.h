#pragma once

#include <string>
#include <string_view>

namespace ui {

/// The text of an id in English, from `content/strings/en-US.txt`, which is a part of the program;
/// empty where there is none.
std::string EnglishText(std::string_view id);

/// A text of the client's own screens. Each reading gives it in the player's language, or in
/// English where that lacks it or isn't loaded yet.
struct Text {
    std::string_view Id;
    /// Only where this place has an English of its own, unlike the others that show the id.
    std::string_view English = {};
    std::string (*Change)(std::string_view) = nullptr;

    operator std::string() const;
};

namespace StringsBase {

/// The text of an id in the player's language, or the fallback. What is no id stands for itself. An
/// id without any text shows as "MISSING: ID_...", for all to see.
std::string GetString(const std::string& stringId, const std::string& fallback = {});

/// Whether ids without a translation show as missing in spite of their fallbacks. Developers set
/// "debug_show_missing_strings" to 1 for it; the program looks once.
bool ShowMissingStrings();
void ResetShowMissingStrings();

}  // namespace StringsBase

namespace FTELocalization {

/// The text of an id that a tutorial's script names, or the id itself.
inline std::string LocalizeDynamicText(const std::string& id) {
    return StringsBase::GetString(id, id);
}

}  // namespace FTELocalization
}  // namespace ui
