#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Observable.h"
#include "heroes/roster/CharacterWrapper.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.fwd.h"

namespace ui {

enum class GameModeOverrideType : int32_t {
    MaxRarity,
    Level,
    OversurgeLevel,
    SpecialLevel,
    GearLevel,
    MaxLevel,
    MaxOversurgeLevel,
    MaxSpecialLevel
};

/// The rules by which a game mode makes heroes equal; 0 is none. A hero's own level is replaced
/// first, then capped. The level of gears is only told.
struct GameModeOverrides {
    using GameMode = multiplayer::assets::matchmaking::common::GameMode;

    /// The mode may be null.
    static GameModeOverrides FromGameMode(const GameMode* mode);

    int32_t MaxRarity = 0;
    int32_t Level = 0;
    int32_t OversurgeLevel = 0;
    int32_t SpecialLevel = 0;
    int32_t GearLevel = 0;
    int32_t MaxLevel = 0;
    int32_t MaxOversurgeLevel = 0;
    int32_t MaxSpecialLevel = 0;

    /// Whether any of them changes a hero.
    bool HasCharacterOverrides() const;
    /// All of them, in the order of the types.
    std::vector<std::pair<GameModeOverrideType, int32_t>> OverridesAsOrderedList() const;

    int32_t ResolveLevel(int32_t level) const;
    int32_t ResolveOversurgeLevel(int32_t level) const;
    /// A move that the hero doesn't have stays at 0.
    int32_t ResolveSpecialMoveLevel(int32_t level) const;

    bool operator==(const GameModeOverrides&) const = default;
};

/// A hero at the levels, and with the power, that a game mode gives it.
class OverriddenCharacter : public heroes::CharacterWrapper {
public:
    /// The hero itself where the mode changes nothing of it.
    static heroes::ICharacterPtr Apply(heroes::ICharacterPtr source,
                                       const GameModeOverrides& overrides);

    OverriddenCharacter(heroes::ICharacterPtr source, const GameModeOverrides& overrides);

    ValuesPtr Now() const override;
    base::Observable<ValuesPtr> NowAsObservable() const override;
    base::Observable<heroes::ICharacterPtr> Changed() const override;
    std::shared_ptr<const heroes::SpecialMoveBuffs> GetSpecialMove(
        const std::string& specialMoveId) const override;

private:
    const GameModeOverrides _overrides;
    const int32_t _powerLevel;
    mutable ValuesPtr _source, _now;  ///< the latest values, as they were and as they are here
};

namespace Utils {

/// The player's heroes whom the mode allows, as they are in it; all for null.
base::Observable<std::vector<heroes::ICharacterPtr>> GetCharacters(
    const GameModeOverrides::GameMode* mode);

}  // namespace Utils
}  // namespace ui
