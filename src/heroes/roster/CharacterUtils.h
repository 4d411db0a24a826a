#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "heroes/roster/CharacterAbilities.h"
#include "platform/buffs/IBuffProvider.h"
#include "platform/catalogs/TagsManager.h"
#include "trov/services/characters/common/v1/characters_codegen.fwd.h"

namespace platform {
class Root;
}

/// Functions for heroes that many features need.
namespace heroes::CharacterUtils {

using TemplatePtr = CharacterTypes::TemplatePtr;

/// The category of cosmetic items, with which their ids begin.
inline constexpr const char* CosmeticItemCategory = "cosmetic";
/// The target type of buffs for a single hero.
inline constexpr const char* CharacterBuffTargetType = "character";
/// The key under which tutorials remember the hero that the player has selected.
inline constexpr const char* SelectedCharacterKey = "selected_character";

/// Returns true unless the team contains two variants of the same hero. Heroes of the lowest rarity
/// are exempt.
bool IsValidTeamComposition(const std::vector<ICharacterPtr>& team);
/// Returns true if the team contains another variant of the hero.
bool IsDuplicateLegendOnTeam(const ICharacter& character, const std::vector<ICharacterPtr>& team);

/// Returns a context that tells the store and the brokerage which hero something is for.
std::map<std::string, std::string> NewCharacterContext(const std::string& characterId);
std::string GetGharacterPriceId(const ICharacter& character);
/// Returns the id of the price for raising the special move by one level.
std::string FormatSpecialMovePriceId(const std::string& specialMoveId);

/// Calls back with the base and the total of each stat in `HERO_STATS`, named by `StatFields::Base`
/// and `StatFields::Total`. Throws if a stat lacks its base or its bonus.
void WalkStats(const trov::services::characters::common::v1::Stats& stats,
               const std::function<void(const std::string&, base::FP)>& callback);

/// Returns the stats whose type is known, in the order of `CharacterStatId`.
std::vector<CharacterStat> ListStats(const platform::StatTypesManager::StatTypeMap& statTypes,
                                     const StatTotals& totals);

/// Groups buffs that have the same name. The categories, and the buffs within them, are sorted by
/// their `OrderPresentable`.
std::vector<CharacterAbilityCategory> GroupBuffsInOrder(const platform::TagsManager::Tags& tags,
                                                        const BuffPresentations& buffs);
/// Returns a hero's abilities, in the order defined by the config.
std::vector<CharacterAbilityCategory> GetAbilitiesByOrder(const TemplatePtr& config,
                                                          platform::Root& root);
/// Returns the abilities with a hero's values and, if `proposed` is given, also with the values
/// that they would have then. Buffs that can't be resolved are left out; in a preview, a single one
/// makes the result empty.
std::vector<CharacterAbilityCategory> GetAbilitiesByOrder(const TemplatePtr& config,
                                                          platform::Root& root,
                                                          const CharacterProgression& current,
                                                          const CharacterProgression* proposed);

// The following return what each level brings. Levels that a hero at `current` has reached show the
// hero's values and, if `proposed` is given, also the values that they would have then; that
// doesn't unlock further levels. Without a hero or a resolver, all levels are shown as defined in
// the config. The result is null if a preview fails.
/// Also returns null if the template has no Oversurge.
std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities(
    platform::IBuffTemplateResolver* resolver, const TemplatePtr& config,
    const CharacterProgression* current = nullptr, const CharacterProgression* proposed = nullptr);
/// Also returns null if heroes of this template can't own the special move.
std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(
    platform::IBuffTemplateResolver* resolver, const TemplatePtr& config,
    const std::string& specialMoveId, const CharacterProgression* current = nullptr,
    const CharacterProgression* proposed = nullptr);

std::vector<std::shared_ptr<const trov::assets::characters::common::SpecialMove>>
GetOwnableSpecialMoves(const TemplatePtr& config);

/// Add the properties that fights read, by name. The first function adds the template's custom
/// attributes; the second adds the total of each stat, which also serves as its base.
void AddProperties(const trov::assets::characters::common::Template& config,
                   std::map<std::string, base::FP>& fixedProperties,
                   std::map<std::string, std::string>& stringProperties);
void AddProperties(const StatTotals& stats, std::map<std::string, base::FP>& fixedProperties);

}  // namespace heroes::CharacterUtils
