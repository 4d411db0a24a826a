/*
 * Tests the order of heroes in a roster and the way in which hero colors are read from text,
 * including the fallback to white.
 */
#include "ui/core/utils/RosterUtils.h"

#include <gtest/gtest.h>

#include "heroes/roster/LivePreviewCharacter.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/utils/HeroColorUtility.h"

namespace ui {
namespace {

TEST(RosterUtils, ListsTheStrongestThenTheRarestFirst) {
    // The heroes differ only in id, power and rarity, the three values that decide the order.
    const auto hero = [](const char* id, int power, int rarity) {
        const auto config = std::make_shared<trov::assets::characters::common::Template>();
        config->set_i_d(id);
        config->set_rarity(rarity);
        const auto one = std::make_shared<heroes::LivePreviewCharacter>(
            config, heroes::CharacterValues().StatProfile, 1, 1,
            platform::StatTypesManager::StatTypeMap());
        one->Change([power](heroes::CharacterValues& now) { now.PowerLevel = power; });
        return one;
    };
    std::string ids;
    // "d" leads with power 9, and "c" beats the other two at power 5 by its rarity of 2. "a" and
    // "b" tie in both, so the id decides; "b" is passed in first to show that the input order
    // doesn't.
    for (const auto& one : RosterUtils::SortForRoster(
             {hero("b", 5, 1), hero("a", 5, 1), hero("c", 5, 2), hero("d", 9, 1)})) {
        ids += one->ID();
    }
    EXPECT_EQ(ids, "dcab");
}

TEST(HeroColorUtility, InvalidColorsAreWhite) {
    const engine::Color white{1, 1, 1, 1}, red{1, 0, 0, 1};
    // A leading "#" may be missing or repeated without changing the color.
    const std::pair<const char*, engine::Color> cases[] = {
        {"#FF0000", red}, {"FF0000", red}, {"##FF0000", red}, {"", white}, {"#reddish", white}};
    for (const auto& [hex, color] : cases) {
        EXPECT_EQ(HeroColorUtility::HexToColor(hex), color) << hex;
    }
    EXPECT_EQ(HeroColorUtility::GetHeroPrimaryColor("nobody"), white);
    // Checks only that the hero has a color of its own, so the exact shade can change without
    // breaking the test.
    EXPECT_NE(HeroColorUtility::GetHeroPrimaryColor("aska"), white);
}

}  // namespace
}  // namespace ui
