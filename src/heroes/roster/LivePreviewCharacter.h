#pragma once

#include <memory>
#include <string>

#include "heroes/roster/CharacterAbilities.h"
#include "heroes/roster/CharacterUtils.h"

namespace heroes {

/// A hero whose values are all set by its owner. It has no tags, gears or abilities, and its buffs
/// are shown as defined in the config. Must be owned by a `shared_ptr`.
class LivePreviewCharacter : public ICharacter,
                             public std::enable_shared_from_this<LivePreviewCharacter> {
public:
    /// `level` and `oversurgeLevel` count from 1.
    LivePreviewCharacter(CharacterTypes::TemplatePtr config,
                         CharacterTypes::StatProfilePtr statProfile, int32_t level,
                         int32_t oversurgeLevel, platform::StatTypesManager::StatTypeMap statTypes);

    /// Calls `change` with the values to be modified: `hero.Change([](CharacterValues& now) {
    /// now.Rank = 2; })`.
    template <class F>
    void Change(F change) {
        CharacterValues values = *Now();
        change(values);
        ++values.Revision;
        _now.OnNext(std::make_shared<const CharacterValues>(std::move(values)));
    }

    const std::string& ID() const override;
    ValuesPtr Now() const override { return _now.Value(); }
    base::Observable<ValuesPtr> NowAsObservable() const override { return _now; }
    /// Emits at most once per frame.
    base::Observable<ICharacterPtr> Changed() const override;

    std::vector<CharacterStat> GetAllStats() const override {
        return CharacterUtils::ListStats(_statTypes, Now()->Stats);
    }
    std::vector<CharacterAbilityCategory> GetAbilitiesByOrder() const override { return {}; }
    std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities() const override;
    std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(
        const std::string& specialMoveId) const override;

private:
    const platform::StatTypesManager::StatTypeMap _statTypes;
    const base::BehaviorSubject<ValuesPtr> _now;
};

}  // namespace heroes
