/*
 * Turns a game mode's settings into level rules and shows heroes as those rules make them.
 * FromGameMode reads the rules, and GetCharacters uses them to drop heroes that are too rare and
 * to pass the rest through OverriddenCharacter::Apply. Apply wraps a hero only if a level would
 * differ. The wrapper then answers Now, NowAsObservable, Changed and GetSpecialMove with
 * overridden levels, while the hero it wraps remains the source. Its power is worked out once, on
 * construction.
 */
#include "screens/fightsetup/GameModeOverrides.h"

#include <algorithm>

#include "heroes/roster/CharacterAbilities.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "platform/buffs/BuffsManager.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"

namespace ui {

using heroes::ICharacterPtr;

namespace {

// The maximum also limits a fixed level. With a maximum of 30, an own level of 40 gives 30, and 20
// stays 20; a fixed level of 50 gives 30 for both.
int32_t Resolve(int32_t own, int32_t fixed, int32_t maximum) {
    const int32_t level = fixed > 0 ? fixed : own;
    return maximum > 0 ? std::min(level, maximum) : level;
}

// Compares results, not rules: a maximum of 30 changes nothing for a hero at level 20. Resolving a
// resolved level gives the same level, so applying the same rules twice doesn't wrap a hero twice.
bool ChangesAnything(const heroes::CharacterValues& hero, const GameModeOverrides& overrides) {
    return overrides.ResolveLevel(hero.LevelXP.Level) != hero.LevelXP.Level ||
           overrides.ResolveOversurgeLevel(hero.OversurgeLevel) != hero.OversurgeLevel ||
           std::ranges::any_of(hero.SpecialMoves, [&](const auto& move) {
               return overrides.ResolveSpecialMoveLevel(move.second) != move.second;
           });
}

/// Returns the hero's power at the overridden level. Overrides of the Oversurge and of special
/// moves don't affect it.
int32_t PowerLevelOf(const ICharacterPtr& source, const GameModeOverrides& overrides) {
    const auto now = source->Now();
    const int32_t level = overrides.ResolveLevel(now->LevelXP.Level);
    const auto* const manager = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    // The present power is kept if the level stays the same, if there is no manager, or if the
    // hero isn't a CharacterWithState, for which alone a proxy is created.
    if (level == now->LevelXP.Level || !manager ||
        !dynamic_cast<const heroes::CharacterWithState*>(source.get())) {
        return now->PowerLevel;
    }
    return manager->CreateProxyForFixedProgression(*source, level, now->OversurgeLevel, {})
        ->PowerLevel();
}

// Works on a copy of the values. The power is passed in, so that new source values don't require
// another proxy.
heroes::ICharacter::ValuesPtr Override(const heroes::CharacterValues& source,
                                       const GameModeOverrides& overrides, int32_t powerLevel) {
    auto now = std::make_shared<heroes::CharacterValues>(source);
    now->LevelXP.Level = overrides.ResolveLevel(now->LevelXP.Level);
    now->OversurgeLevel = overrides.ResolveOversurgeLevel(now->OversurgeLevel);
    now->PowerLevel = powerLevel;
    for (auto& [id, level] : now->SpecialMoves) level = overrides.ResolveSpecialMoveLevel(level);
    // These two carry levels of their own beside the map, so they are resolved as well; either may
    // be unset.
    for (auto* const move : {&now->SpecialMove1, &now->SpecialMove2}) {
        if (*move) (*move)->Level = overrides.ResolveSpecialMoveLevel((*move)->Level);
    }
    return now;
}

}  // namespace

GameModeOverrides GameModeOverrides::FromGameMode(const GameMode* mode) {
    if (!mode) return {};
    // A stat that the mode doesn't list gives 0, which means no rule. If an ID occurs twice, the
    // first entry counts.
    const auto stat = [mode](const char* id) {
        const auto& stats = mode->fixed_stats();
        const auto found =
            std::ranges::find(stats, id, [](const auto& each) { return each.stat_id(); });
        return found == stats.end() ? 0 : found->value();
    };
    return {.MaxRarity = stat("max_rarity"),
            .Level = mode->fixed_level(),
            .OversurgeLevel = stat("osg"),
            .SpecialLevel = stat("sl"),
            .GearLevel = stat("gl"),
            .MaxLevel = stat("ml"),
            .MaxOversurgeLevel = stat("mosg"),
            .MaxSpecialLevel = stat("msl")};
}

// Leaves out MaxRarity, which excludes heroes instead of changing them, and GearLevel, which has
// no effect on levels here. One positive value is enough to make the maximum positive.
bool GameModeOverrides::HasCharacterOverrides() const {
    return std::max({Level, OversurgeLevel, SpecialLevel, MaxLevel, MaxOversurgeLevel,
                     MaxSpecialLevel}) > 0;
}

// Includes rules that are 0. The order is written out by hand, so a new rule must be added here
// and in the enum at the same place.
std::vector<std::pair<GameModeOverrideType, int32_t>> GameModeOverrides::OverridesAsOrderedList()
    const {
    return {{GameModeOverrideType::MaxRarity, MaxRarity},
            {GameModeOverrideType::Level, Level},
            {GameModeOverrideType::OversurgeLevel, OversurgeLevel},
            {GameModeOverrideType::SpecialLevel, SpecialLevel},
            {GameModeOverrideType::GearLevel, GearLevel},
            {GameModeOverrideType::MaxLevel, MaxLevel},
            {GameModeOverrideType::MaxOversurgeLevel, MaxOversurgeLevel},
            {GameModeOverrideType::MaxSpecialLevel, MaxSpecialLevel}};
}

int32_t GameModeOverrides::ResolveLevel(int32_t level) const {
    return Resolve(level, Level, MaxLevel);
}

int32_t GameModeOverrides::ResolveOversurgeLevel(int32_t level) const {
    return Resolve(level, OversurgeLevel, MaxOversurgeLevel);
}

// A fixed level must not grant a move that the hero lacks: with SpecialLevel 5, level 2 becomes 5
// but 0 stays 0.
int32_t GameModeOverrides::ResolveSpecialMoveLevel(int32_t level) const {
    return level < 1 ? level : Resolve(level, SpecialLevel, MaxSpecialLevel);
}

ICharacterPtr OverriddenCharacter::Apply(ICharacterPtr source, const GameModeOverrides& overrides) {
    if (!ChangesAnything(*source->Now(), overrides)) return source;
    return std::make_shared<const OverriddenCharacter>(std::move(source), overrides);
}

// The base class has taken over `source` by the time the power is computed, so PowerLevelOf must
// read Character; `source` has been moved from.
OverriddenCharacter::OverriddenCharacter(ICharacterPtr source, const GameModeOverrides& overrides)
    : CharacterWrapper(std::move(source)),
      _overrides(overrides),
      _powerLevel(PowerLevelOf(Character, overrides)) {}

heroes::ICharacter::ValuesPtr OverriddenCharacter::Now() const {
    const ValuesPtr source = Character->Now();
    // The copy is rebuilt only when the hero returns a different values object. Keeping `_source`
    // also keeps the old object alive, so a new one can't have the same address and be mistaken
    // for it.
    if (source != _source) {
        _source = source;
        _now = Override(*source, _overrides, _powerLevel);
    }
    return _now;
}

base::Observable<heroes::ICharacter::ValuesPtr> OverriddenCharacter::NowAsObservable() const {
    // Captures the rules and the power by value, so the stream doesn't depend on this wrapper.
    // Each emission makes its own copy and bypasses the one cached by Now().
    return Character->NowAsObservable().Select(
        [overrides = _overrides, power = _powerLevel](const ValuesPtr& source) {
            return Override(*source, overrides, power);
        });
}

base::Observable<ICharacterPtr> OverriddenCharacter::Changed() const {
    // Applies the rules afresh, so the power is computed again for a new wrapper, and a hero whom
    // the rules no longer affect is emitted unwrapped.
    return Character->Changed().Select([overrides = _overrides](const ICharacterPtr& changed) {
        return Apply(changed, overrides);
    });
}

std::shared_ptr<const heroes::SpecialMoveBuffs> OverriddenCharacter::GetSpecialMove(
    const std::string& specialMoveId) const {
    auto* const buffs = GameUIManager::ManagerOfType<platform::BuffsManager>();
    // Without a BuffsManager, the answer comes from the wrapped hero and so doesn't reflect the
    // overridden levels.
    if (!buffs) return Character->GetSpecialMove(specialMoveId);
    const ValuesPtr now = Now();
    const heroes::CharacterProgression progression = now->Progression();
    return heroes::CharacterUtils::GetSpecialMove(buffs, now->Template, specialMoveId,
                                                  &progression);
}

base::Observable<std::vector<ICharacterPtr>> Utils::GetCharacters(
    const GameModeOverrides::GameMode* mode) {
    const auto all =
        GameUIManager::Instance().Store.Select(RootSelectors::CharactersConnector.SelectEntities);
    const auto overrides = GameModeOverrides::FromGameMode(mode);
    // A mode that sets only GearLevel also ends here, as does a null mode, whose rules are all 0.
    if (overrides.MaxRarity <= 0 && !overrides.HasCharacterOverrides()) return all;
    // Captures the rules rather than `mode`, which needs to be valid only during the call.
    return all.Select([overrides](const std::vector<ICharacterPtr>& characters) {
        std::vector<ICharacterPtr> allowed;
        for (const ICharacterPtr& character : characters) {
            // The limit is inclusive: with MaxRarity 4, rarity 4 is allowed and 5 is not.
            const bool isTooRare =
                overrides.MaxRarity > 0 && character->Template()->rarity() > overrides.MaxRarity;
            if (!isTooRare) allowed.push_back(OverriddenCharacter::Apply(character, overrides));
        }
        return allowed;
    });
}

}  // namespace ui
