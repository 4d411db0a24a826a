/*
 * Picks or formats shared texts, turning a Text into a string on return.
 */
#include "ui/core/strings/CommonStrings.h"

namespace ui::CommonStrings {

std::string ScreenTitle(const std::string& title, const std::string& subtitle) {
    // The divider text is the format, so each language decides how the two parts are joined.
    return StringUtils::Format(Text{"ID_COMMON_TITLES_BASE_DIVIDER"}, title, subtitle);
}

std::string GetLegendRarityStringFor(int rarity) {
    switch (rarity) {
        case 1:
            return LegendRarityT1;
        case 3:
            return LegendRarityT3;
        case 5:
            return LegendRarityT5;
        // Covers 2 and 4 as well, which have no text.
        default:
            return {};
    }
}

std::string GetClassStringFor(std::string_view heroClass) {
    constexpr std::pair<std::string_view, const Text*> classes[] = {
        {"might", &MightText},
        {"agility", &AgileText},
        {"tactics", &TacticsText},
        {"resilience", &ResilienceText}};
    for (const auto& [key, text] : classes) {
        // The match is exact, so "Might" finds nothing.
        if (key == heroClass) return *text;
    }
    return {};
}

}  // namespace ui::CommonStrings
