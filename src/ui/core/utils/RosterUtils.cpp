/*
 * Orders heroes by a key made of three values and tells whether a hero is disabled.
 */
#include "ui/core/utils/RosterUtils.h"

#include <algorithm>
#include <tuple>

#include "trov/assets/characters/common/characters.pb.h"

namespace ui {

std::vector<heroes::ICharacterPtr> RosterUtils::SortForRoster(
    std::vector<heroes::ICharacterPtr> characters) {
    std::ranges::stable_sort(characters, {}, [](const heroes::ICharacterPtr& hero) {
        const auto now = hero->Now();
        // Tuples sort in ascending order, so power and rarity are negated to put high values
        // first. They are widened before that, as the lowest 32-bit number has no 32-bit negative.
        return std::tuple(-int64_t{now->PowerLevel}, -int64_t{now->Template->rarity()}, hero->ID());
    });
    return characters;
}

bool RosterUtils::IsKillswitched(const heroes::ICharacterPtr& character) {
    return character && character->Template()->killswitched();
}

}  // namespace ui
