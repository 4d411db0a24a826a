/*
 * Passes queries for stats, abilities and special moves on to the wrapped hero. A derived class
 * that overrides one changes only what its own callers see, not what the wrapped hero works with.
 */
#include "heroes/roster/CharacterWrapper.h"

#include "heroes/roster/CharacterAbilities.h"

namespace heroes {

std::vector<CharacterStat> CharacterWrapper::GetAllStats() const {
    return Character->GetAllStats();
}

std::vector<CharacterAbilityCategory> CharacterWrapper::GetAbilitiesByOrder() const {
    return Character->GetAbilitiesByOrder();
}

std::shared_ptr<const OversurgeAbilities> CharacterWrapper::GetOversurgeAbilities() const {
    return Character->GetOversurgeAbilities();
}

std::shared_ptr<const SpecialMoveBuffs> CharacterWrapper::GetSpecialMove(
    const std::string& specialMoveId) const {
    return Character->GetSpecialMove(specialMoveId);
}

}  // namespace heroes
