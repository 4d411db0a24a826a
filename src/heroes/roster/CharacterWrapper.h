#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/roster/ICharacter.h"

namespace heroes {

/// Another hero as it is. Who shows one with something changed derives from it.
class CharacterWrapper : public ICharacter {
public:
    explicit CharacterWrapper(ICharacterPtr character) : Character(std::move(character)) {}

    const std::string& ID() const override { return Character->ID(); }
    ValuesPtr Now() const override { return Character->Now(); }
    base::Observable<ValuesPtr> NowAsObservable() const override {
        return Character->NowAsObservable();
    }
    /// Yields the other hero.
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
