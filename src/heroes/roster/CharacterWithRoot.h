#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/roster/ICharacter.h"

namespace platform {
class Root;
}

namespace heroes {

/// A hero whose buffs are resolved by the managers of a root. It may outlive the root; from then
/// on, it has no stats or abilities to show.
class CharacterWithRoot : public ICharacter {
public:
    explicit CharacterWithRoot(platform::Root& root);

    std::vector<CharacterStat> GetAllStats() const override;
    std::vector<CharacterAbilityCategory> GetAbilitiesByOrder() const override;
    std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities() const override;
    std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(
        const std::string& specialMoveId) const override;

protected:
    /// The levels to be previewed, or null if this isn't a preview.
    virtual const CharacterProgression* Proposed() const { return nullptr; }

    const std::weak_ptr<platform::Root> _root;
};

}  // namespace heroes
