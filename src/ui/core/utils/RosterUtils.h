#pragma once

#include <vector>

#include "heroes/roster/ICharacter.h"

/// Helpers for lists of heroes.
namespace ui::RosterUtils {

/// Sorts heroes by descending power, then by descending rarity, then by id.
std::vector<heroes::ICharacterPtr> SortForRoster(std::vector<heroes::ICharacterPtr> characters);

/// Returns whether the server has disabled the hero. Returns false for null.
bool IsKillswitched(const heroes::ICharacterPtr& character);

}  // namespace ui::RosterUtils
