#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/DisposableCollection.h"
#include "heroes/roster/CharacterWithRoot.h"

namespace heroes {

/// The levels of a proxy, and the values that are shown with it.
struct CharacterProxyData : CharacterProgression {
    /// Levels count from 1; lower ones are raised to 1.
    CharacterProxyData(int32_t level, int32_t oversurgeLevel, int32_t powerLevel,
                       SpecialMoveLevels specialMoves = {},
                       std::optional<std::string> specialMove1 = {},
                       std::optional<std::string> specialMove2 = {});

    int32_t PowerLevel;
    std::optional<std::string> SpecialMove1;
    std::optional<std::string> SpecialMove2;
};

/// A hero whom the player doesn't own, or one of the player's heroes at other levels. Its values
/// never change, except for its tags, which follow the config. Its stats are zero, and its power
/// level is the given one. With `newData`, its buffs show both their current values and the new
/// ones.
class CharacterProxy : public CharacterWithRoot,
                       public std::enable_shared_from_this<CharacterProxy> {
public:
    CharacterProxy(platform::Root& root, CharacterTypes::TemplatePtr config,
                   CharacterTypes::CosmeticPtr cosmetic, const CharacterProxyData& current,
                   std::optional<CharacterProgression> newData = {});

    const std::string& ID() const override { return _id; }
    ValuesPtr Now() const override { return _now.Value(); }
    base::Observable<ValuesPtr> NowAsObservable() const override { return _now; }
    base::Observable<ICharacterPtr> Changed() const override;

protected:
    const CharacterProgression* Proposed() const override {
        return _newData ? &*_newData : nullptr;
    }

private:
    const std::string _id;
    const std::optional<CharacterProgression> _newData;
    const base::BehaviorSubject<ValuesPtr> _now;
    base::Subscription _tags;
};

}  // namespace heroes
