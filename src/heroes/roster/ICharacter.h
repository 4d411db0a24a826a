#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "heroes/roster/CharacterStats.h"
#include "heroes/roster/PowerIndex.h"
#include "heroes/schemas/LevelXP.h"
#include "platform/statestore/WithChanges.h"
#include "trov/assets/buff_tracks/common/buff_track.fwd.h"
#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.fwd.h"
#include "trov/assets/gears/common/gears.fwd.h"
#include "zek/assets/buffs/common/buffs.fwd.h"

namespace platform {
class TagWithState;
}

namespace heroes {

class GearWithState;
struct CharacterAbilityCategory;
struct CharacterStat;
struct OversurgeAbilities;
struct SpecialMoveBuffs;

/// A special move and the hero's level of it. The hero can use the move from level 1.
struct SpecialMoveProgression {
    std::string SpecialMoveId;
    int32_t Level = 0;

    bool operator==(const SpecialMoveProgression&) const = default;
};

using SpecialMoveLevels = std::map<std::string, int32_t>;

/// A hero's levels. The values of its buffs depend on them.
struct CharacterProgression {
    int32_t Level = 0;
    int32_t OversurgeLevel = 0;
    SpecialMoveLevels SpecialMoves;

    bool operator==(const CharacterProgression&) const = default;
};

/// A set of gears, and how many pieces of it the hero wears.
struct GearSet {
    std::shared_ptr<const trov::assets::gears::common::GearSet> Data;
    int32_t EquippedPieces = 0;

    const std::string& ID() const;
    /// Returns the buffs for the number of pieces that are worn.
    std::vector<const zek::assets::buffs::common::BuffTemplatesContainer*> GetActiveBuffs() const;
    bool operator==(const GearSet&) const = default;
};

/// The values of a hero at one moment, as X(type, name). Only `NextRank` can be null; other missing
/// messages are empty.
///
/// `LevelGate` is the level at which the hero has to rank up. `Rank` counts from 1, and is 0 until
/// it is known. `EquippedGears` is keyed by the ids of the sockets.
#define CHARACTER_VALUES(X)                         \
    X(std::string, TemplateID)                      \
    X(CharacterTypes::TemplatePtr, Template)        \
    X(CharacterTypes::StatProfilePtr, StatProfile)  \
    X(base::UtcTime, AcquiredAt)                    \
    X(CharacterTypes::Tags, DisplayTags)            \
    X(std::string, CosmeticItemId)                  \
    X(CharacterTypes::CosmeticPtr, Cosmetic)        \
    X(heroes::PowerIndex, PowerIndex)               \
    X(int32_t, PowerLevel)                          \
    X(heroes::LevelXP, LevelXP)                     \
    X(int32_t, NextLevelXP)                         \
    X(int32_t, LevelGate)                           \
    X(int32_t, OversurgeLevel)                      \
    X(int32_t, Rank)                                \
    X(CharacterTypes::RankPtr, NextRank)            \
    X(SpecialMoveLevels, SpecialMoves)              \
    X(CharacterTypes::EquippedMove, SpecialMove1)   \
    X(CharacterTypes::EquippedMove, SpecialMove2)   \
    X(CharacterTypes::GearsBySocket, EquippedGears) \
    X(std::vector<heroes::GearSet>, EquippedGearSets)

namespace CharacterTypes {

using TemplatePtr = std::shared_ptr<const trov::assets::characters::common::Template>;
using StatProfilePtr = std::shared_ptr<const trov::assets::characters::common::StatProfile2>;
using RankPtr = std::shared_ptr<const trov::assets::characters::common::Rank>;
using CosmeticPtr =
    std::shared_ptr<const trov::assets::cosmetics::common::presentables::CosmeticPresentable>;
using Tags = std::vector<std::shared_ptr<const platform::TagWithState>>;
using EquippedMove = std::optional<SpecialMoveProgression>;
using GearsBySocket = std::map<std::string, std::shared_ptr<const GearWithState>>;

}  // namespace CharacterTypes

struct CharacterValues {
    CharacterValues();

#define CHARACTER_FIELD(type, name) type name{};
    CHARACTER_VALUES(CHARACTER_FIELD)
#undef CHARACTER_FIELD
    StatTotals Stats{};
    /// Changes each time that `ICharacter::Changed` emits.
    uint32_t Revision = 0;

    CharacterProgression Progression() const {
        return {LevelXP.Level, OversurgeLevel, SpecialMoves};
    }
};

class CharacterStats;

/// The interface through which all features see a hero, whether it is one of the player's, a
/// snapshot, a proxy or a preview. To show a hero with some changes, wrap it and change its values.
/// Main thread only.
class ICharacter : public platform::IWithChanges<ICharacter> {
public:
    using ValuesPtr = std::shared_ptr<const CharacterValues>;

    /// The server's id if this is one of the player's heroes, otherwise the template's id.
    virtual const std::string& ID() const = 0;
    virtual ValuesPtr Now() const = 0;
    /// Emits the current values, and again whenever one of them changes.
    virtual base::Observable<ValuesPtr> NowAsObservable() const = 0;

    // Accessors for each value, such as `Template()` and `TemplateAsObservable()`. The observables
    // emit the current value and each change.
#define CHARACTER_VALUE(type, name)           \
    type name() const { return Now()->name; } \
    base::Observable<type> name##AsObservable() const;
    CHARACTER_VALUES(CHARACTER_VALUE)
#undef CHARACTER_VALUE
    int32_t Level() const { return Now()->LevelXP.Level; }
    base::Observable<int32_t> LevelAsObservable() const;
    int32_t XP() const { return Now()->LevelXP.XP; }
    base::Observable<int32_t> XPAsObservable() const;
    int32_t SigAbilityLevel() const { return OversurgeLevel(); }
    base::Observable<int32_t> SigAbilityLevelAsObservable() const {
        return OversurgeLevelAsObservable();
    }
    /// Returns a fraction, or a percentage for the player's heroes. The observable always emits a
    /// fraction.
    virtual float LevelProgress() const;
    base::Observable<float> LevelProgressAsObservable() const;

    CharacterStats Stats() const;

    // These are created on request, with the buffs at the hero's current levels.
    /// Leaves out stats whose type is unknown.
    virtual std::vector<CharacterStat> GetAllStats() const = 0;
    virtual std::vector<CharacterAbilityCategory> GetAbilitiesByOrder() const = 0;
    /// Returns null if the hero has no Oversurge.
    virtual std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities() const = 0;
    /// Returns null if heroes of this template can't own the special move.
    virtual std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(
        const std::string& specialMoveId) const = 0;

    /// Emits the result of `select` for the current values, and again whenever the result changes.
    /// Config that is delivered again counts as changed, even if its content is the same.
    template <class F>
    auto Observe(F select) const {
        return NowAsObservable()
            .Select([select](const ValuesPtr& now) { return std::invoke(select, *now); })
            .DistinctUntilChanged(std::equal_to<>());
    }
};

using ICharacterPtr = std::shared_ptr<const ICharacter>;
/// A hero that only its creator holds. It is destroyed with the last pointer.
using IDisposableCharacter = ICharacter;

/// A hero's stats as they are shown and used in fights, for example `hero.Stats().HealthTotal()`.
/// Holds a reference to the hero; the observables don't.
class CharacterStats {
public:
    explicit CharacterStats(const ICharacter& hero) : _hero(hero) {}

    float Total(CharacterStatId stat) const { return AsShown(stat, _hero.Now()->Stats[stat]); }
    base::Observable<float> TotalAsObservable(CharacterStatId stat) const;

#define CHARACTER_STAT(id, property, kind, rating)                             \
    float property##Total() const { return Total(CharacterStatId::property); } \
    base::Observable<float> property##TotalAsObservable() const {              \
        return TotalAsObservable(CharacterStatId::property);                   \
    }
    CHARACTER_STAT(might, Might, , )
    CHARACTER_STAT(resilience, Resilience, , )
    CHARACTER_STAT(agility, Agility, , )
    CHARACTER_STAT(tactics, Tactics, , )
    HERO_STATS(CHARACTER_STAT)
#undef CHARACTER_STAT

private:
    const ICharacter& _hero;
};

inline CharacterStats ICharacter::Stats() const { return CharacterStats(*this); }

}  // namespace heroes
