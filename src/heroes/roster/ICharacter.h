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

/// A special move with the hero's level of it; from 1 on the hero can use it.
struct SpecialMoveProgression {
    std::string SpecialMoveId;
    int32_t Level = 0;

    bool operator==(const SpecialMoveProgression&) const = default;
};

using SpecialMoveLevels = std::map<std::string, int32_t>;

/// How far a hero has come. Its buffs grow with it.
struct CharacterProgression {
    int32_t Level = 0;
    int32_t OversurgeLevel = 0;
    SpecialMoveLevels SpecialMoves;

    bool operator==(const CharacterProgression&) const = default;
};

/// A set of gears, of which the hero wears some pieces.
struct GearSet {
    std::shared_ptr<const trov::assets::gears::common::GearSet> Data;
    int32_t EquippedPieces = 0;

    const std::string& ID() const;
    /// What these pieces bring together.
    std::vector<const zek::assets::buffs::common::BuffTemplatesContainer*> GetActiveBuffs() const;
    bool operator==(const GearSet&) const = default;
};

/// What is known of a hero at one moment, X(type, name). Only the next rank may be null: what else
/// isn't known is an empty message.
///
/// The level gate is where the hero has to rank up; ranks count from 1, and are 0 while not yet
/// known. Gears stand under the ids of their sockets.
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
    /// Another number after each change that `ICharacter::Changed` tells of.
    uint32_t Revision = 0;

    CharacterProgression Progression() const {
        return {LevelXP.Level, OversurgeLevel, SpecialMoves};
    }
};

class CharacterStats;

/// A hero as all features see it, whoever owns it: one of the player's, a snapshot, a proxy or a
/// preview. Whoever shows a hero with something changed wraps it and changes its values. Main
/// thread.
class ICharacter : public platform::IWithChanges<ICharacter> {
public:
    using ValuesPtr = std::shared_ptr<const CharacterValues>;

    /// The server's id for a hero of the player's, else the template's.
    virtual const std::string& ID() const = 0;
    virtual ValuesPtr Now() const = 0;
    /// Now, and whenever any value becomes another.
    virtual base::Observable<ValuesPtr> NowAsObservable() const = 0;

    // Each value by itself, now and whenever it becomes another: `Template()` and
    // `TemplateAsObservable()`.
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
    /// A percentage for the player's heroes, while the observable yields a fraction.
    virtual float LevelProgress() const;
    base::Observable<float> LevelProgressAsObservable() const;

    CharacterStats Stats() const;

    // Made when asked for, with the buffs as they are at the hero's levels.
    /// Those whose stat type is known.
    virtual std::vector<CharacterStat> GetAllStats() const = 0;
    virtual std::vector<CharacterAbilityCategory> GetAbilitiesByOrder() const = 0;
    /// Null where the hero has none.
    virtual std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities() const = 0;
    /// Null for a move that heroes of this template can't own.
    virtual std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(
        const std::string& specialMoveId) const = 0;

    /// What `select` makes of the values, whenever it becomes another. Config that was delivered
    /// anew counts as another, be it the same or not.
    template <class F>
    auto Observe(F select) const {
        return NowAsObservable()
            .Select([select](const ValuesPtr& now) { return std::invoke(select, *now); })
            .DistinctUntilChanged(std::equal_to<>());
    }
};

using ICharacterPtr = std::shared_ptr<const ICharacter>;
/// A hero whom nobody else holds; it ends with its last pointer.
using IDisposableCharacter = ICharacter;

/// A hero's stats as numbers to show and to fight with: `hero.Stats().HealthTotal()`. Borrows the
/// hero; the observables don't.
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
