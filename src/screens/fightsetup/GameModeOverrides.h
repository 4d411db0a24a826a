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

/// The rules by which a game mode evens out heroes. 0 means that there is no such rule. A fixed
/// level replaces the hero's own level, and then the maximum applies. `GearLevel` is only shown to
/// the player.
struct GameModeOverrides {
    using GameMode = multiplayer::assets::matchmaking::common::GameMode;

    /// `mode` may be null.
    static GameModeOverrides FromGameMode(const GameMode* mode);

    int32_t MaxRarity = 0;
    int32_t Level = 0;
    int32_t OversurgeLevel = 0;
    int32_t SpecialLevel = 0;
    int32_t GearLevel = 0;
    int32_t MaxLevel = 0;
    int32_t MaxOversurgeLevel = 0;
    int32_t MaxSpecialLevel = 0;

    /// True if any rule changes the levels of heroes.
    bool HasCharacterOverrides() const;
    /// Returns all rules in the order of `GameModeOverrideType`.
    std::vector<std::pair<GameModeOverrideType, int32_t>> OverridesAsOrderedList() const;

    int32_t ResolveLevel(int32_t level) const;
    int32_t ResolveOversurgeLevel(int32_t level) const;
    /// Returns 0 for level 0, since the hero doesn't have that move.
    int32_t ResolveSpecialMoveLevel(int32_t level) const;

    bool operator==(const GameModeOverrides&) const = default;
};

/// A hero with the levels and the power that a game mode gives it.
class OverriddenCharacter : public heroes::CharacterWrapper {
public:
    /// Returns `source` itself if the rules don't change it.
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
    mutable ValuesPtr _source, _now;  ///< the last source values and their overridden copy
};

namespace Utils {

/// Emits the player's heroes that the mode allows, with its rules applied. If `mode` is null, emits
/// all heroes unchanged.
base::Observable<std::vector<heroes::ICharacterPtr>> GetCharacters(
    const GameModeOverrides::GameMode* mode);

}  // namespace Utils
}  // namespace ui
