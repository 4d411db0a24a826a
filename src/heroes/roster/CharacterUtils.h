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

/// What many features ask of heroes.
namespace heroes::CharacterUtils {

using TemplatePtr = CharacterTypes::TemplatePtr;

/// What the ids of cosmetic items begin with.
inline constexpr const char* CosmeticItemCategory = "cosmetic";
/// The type of target of a buff for one hero.
inline constexpr const char* CharacterBuffTargetType = "character";
/// Under what tutorials remember the hero that the player has chosen.
inline constexpr const char* SelectedCharacterKey = "selected_character";

/// Whether a team has no two variants of one hero. Those of the lowest rarity don't count.
bool IsValidTeamComposition(const std::vector<ICharacterPtr>& team);
/// Whether the team has another variant of the hero.
bool IsDuplicateLegendOnTeam(const ICharacter& character, const std::vector<ICharacterPtr>& team);

/// Tells the store and the brokerage which hero something is for.
std::map<std::string, std::string> NewCharacterContext(const std::string& characterId);
std::string GetGharacterPriceId(const ICharacter& character);
/// The id of the price for one more level of that move.
std::string FormatSpecialMovePriceId(const std::string& specialMoveId);

/// Calls back with the base and the total of each stat of `HERO_STATS`, by their keys. Throws at
/// one that isn't whole.
void WalkStats(const trov::services::characters::common::v1::Stats& stats,
               const std::function<void(const std::string&, base::FP)>& callback);

/// Those whose type is known, in their order.
std::vector<CharacterStat> ListStats(const platform::StatTypesManager::StatTypeMap& statTypes,
                                     const StatTotals& totals);

/// Buffs of one name as one category, all in the order that their presentables tell.
std::vector<CharacterAbilityCategory> GroupBuffsInOrder(const platform::TagsManager::Tags& tags,
                                                        const BuffPresentations& buffs);
/// A hero's abilities, in the order that config gives them.
std::vector<CharacterAbilityCategory> GetAbilitiesByOrder(const TemplatePtr& config,
                                                          platform::Root& root);
/// As they are for a hero and, if there is a `proposed` progression, as they would be. What can't
/// be resolved is left out; in a preview that is everything.
std::vector<CharacterAbilityCategory> GetAbilitiesByOrder(const TemplatePtr& config,
                                                          platform::Root& root,
                                                          const CharacterProgression& current,
                                                          const CharacterProgression* proposed);

// What each level brings. What a hero at `current` has reached is shown with its values and, if
// there is a `proposed` progression, with those that it would have; that unlocks nothing. Without a
// hero, or a resolver, everything is shown as config has it. Null where a preview fails.
/// Null for a template without an Oversurge.
std::shared_ptr<const OversurgeAbilities> GetOversurgeAbilities(
    platform::IBuffTemplateResolver* resolver, const TemplatePtr& config,
    const CharacterProgression* current = nullptr, const CharacterProgression* proposed = nullptr);
/// Null for a move that heroes of the template can't own.
std::shared_ptr<const SpecialMoveBuffs> GetSpecialMove(
    platform::IBuffTemplateResolver* resolver, const TemplatePtr& config,
    const std::string& specialMoveId, const CharacterProgression* current = nullptr,
    const CharacterProgression* proposed = nullptr);

std::vector<std::shared_ptr<const trov::assets::characters::common::SpecialMove>>
GetOwnableSpecialMoves(const TemplatePtr& config);

/// What fights read of a hero, by name: the template's own attributes, and each stat's total, as
/// its base too.
void AddProperties(const trov::assets::characters::common::Template& config,
                   std::map<std::string, base::FP>& fixedProperties,
                   std::map<std::string, std::string>& stringProperties);
void AddProperties(const StatTotals& stats, std::map<std::string, base::FP>& fixedProperties);

}  // namespace heroes::CharacterUtils
