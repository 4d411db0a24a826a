/*
 * Looks up a hero's two colors by name in a fixed table of hex strings and converts the requested
 * one to an engine color.
 */
#include "ui/core/utils/HeroColorUtility.h"

#include <map>

#include "toolkit/look/ReadText.h"

namespace ui {
namespace {

struct HeroColors {
    const char* Primary = "#FFFFFF";
    const char* Secondary = "#FFFFFF";
};

// The match is exact, including case. An unknown name gets the default `HeroColors`, which are
// white.
HeroColors ColorsOf(const std::string& name) {
    static const std::map<std::string, HeroColors> all = {
        {"aska", {"#1B6CA8", "#1FC3C9"}},  {"borin", {"#E3A02F", "#8A3423"}},
        {"nyala", {"#2B3A55", "#FF6B5E"}}, {"torv", {"#3A3F4B", "#FF8A1F"}},
        {"hedda", {"#EFE7D6", "#D4145A"}}, {"tock", {"#4FD6A5", "#F3E6C4"}},
    };
    const auto found = all.find(name);
    return found == all.end() ? HeroColors() : found->second;
}

}  // namespace

engine::Color HeroColorUtility::GetHeroPrimaryColor(const std::string& characterName) {
    return HexToColor(ColorsOf(characterName).Primary);
}

engine::Color HeroColorUtility::GetHeroSecondaryColor(const std::string& characterName) {
    return HexToColor(ColorsOf(characterName).Secondary);
}

engine::Color HeroColorUtility::HexToColor(const std::string& hex) {
    // Strips all leading "#" characters and adds one back, so "1B6CA8" and "#1B6CA8" parse alike.
    // An empty string, or one of only "#", has no digits and gives white.
    const size_t digits = hex.find_first_not_of('#');
    engine::Color color;
    const bool isColor =
        digits != std::string::npos && toolkit::ParseColor("#" + hex.substr(digits), color);
    return isColor ? color : engine::Color{1, 1, 1, 1};
}

}  // namespace ui
