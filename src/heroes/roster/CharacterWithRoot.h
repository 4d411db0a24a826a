#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/roster/ICharacter.h"

namespace platform {
class Root;
}

namespace heroes {

/// A hero whose buffs the platform's client can resolve. It outlives the client, and then has none.
class CharacterWithRoot : public ICharacter {
public:
    explicit CharacterWithRoot(platform::Root& root);

    std::vector<CharacterStat> GetAllStats() const override;
    std::vector<CharacterAbilityCategory> GetAbilitiesByOrder() const override;
    std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities() const override;
    std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(
        const std::string& specialMoveId) const override;

protected:
    /// Where the hero would come to, for a preview; null for none.
    virtual const CharacterProgression* Proposed() const { return nullptr; }

    const std::weak_ptr<platform::Root> _root;
};

}  // namespace heroes
