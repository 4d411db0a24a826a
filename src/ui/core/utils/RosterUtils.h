#pragma once

#include <vector>

#include "heroes/roster/ICharacter.h"

/// How heroes are listed.
namespace ui::RosterUtils {

/// The strongest first, then the rarest, then by ids.
std::vector<heroes::ICharacterPtr> SortForRoster(std::vector<heroes::ICharacterPtr> characters);

/// Whether the server has switched the hero off. Null is none.
bool IsKillswitched(const heroes::ICharacterPtr& character);

}  // namespace ui::RosterUtils
