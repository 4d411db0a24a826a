#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/roster/ICharacter.h"

namespace heroes {

/// Forwards to another hero. Derive from this class to show a hero with some changes.
class CharacterWrapper : public ICharacter {
public:
    explicit CharacterWrapper(ICharacterPtr character) : Character(std::move(character)) {}

    const std::string& ID() const override { return Character->ID(); }
    ValuesPtr Now() const override { return Character->Now(); }
    base::Observable<ValuesPtr> NowAsObservable() const override {
        return Character->NowAsObservable();
    }
    /// Emits the wrapped hero, not this object.
    base::Observable<ICharacterPtr> Changed() const override { return Character->Changed(); }
    float LevelProgress() const override { return Character->LevelProgress(); }
    std::vector<CharacterStat> GetAllStats() const override;
    std::vector<CharacterAbilityCategory> GetAbilitiesByOrder() const override;
    std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities() const override;
    std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(
        const std::string& specialMoveId) const override;

    const ICharacterPtr Character;
};

}  // namespace heroes
