/*
 * Builds displayable opponents from the server's descriptions of encounters and trials. There are
 * two ways: ShowOpponent makes a light proxy from template, cosmetic and progression, while
 * GetFightEncounterOpponentWithFullDetails makes a snapshot that includes special moves, runes and
 * buffs. The trial methods use the snapshot when the server supplies an encounter character and
 * the proxy otherwise. GetAllOpponents collects proxies for a whole mission map. An opponent
 * without a template ID yields null, which callers must expect.
 */
#include <algorithm>

#include "heroes/roster/CharactersManager.h"
#include "missions/state/MissionWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "modes/fighting/FightingManager.h"
#include "platform/assets/Fixed.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/gears/common/v1/gears.pb.h"
#include "trov/services/trials/game/v1/trials.pb.h"

/// The player's opponents.
namespace modes {

using namespace trov::assets::fighting::common::encounters;
using heroes::CharactersManager;
using trov::assets::fighting::common::CharacterLoadout;
using trov::assets::fighting::common::GearLoadout;
using trov::services::trials::game::v1::OpponentCharacter;
using trov::services::trials::game::v1::TrialState;

namespace {

// Translates the loadout into the message form used for the player's own heroes, so that
// CharactersManager can build a snapshot from it.
CharactersManager::CharacterMessage Describe(const CharacterLoadout& loadout) {
    CharactersManager::CharacterMessage hero;
    hero.set_i_d(loadout.i_d());
    hero.set_template_i_d(loadout.template_());
    hero.mutable_level()->set_level(loadout.level());
    hero.mutable_cosmetic()->set_cosmetic_i_d(loadout.cosmetic());
    hero.set_sig_ability_level(loadout.sig_ability_level());
    // An empty ID means that the slot is unused; without the check the progression would get an
    // entry under an empty key. A move "jab" of level 3 becomes progression["jab"] = 3, with "jab"
    // in slot 1. If both slots name the same move, the level of the second one wins.
    if (const GearLoadout& move = loadout.equipped_special_move_1(); !move.i_d().empty()) {
        (*hero.mutable_special_moves()->mutable_progression())[move.i_d()] = move.level();
        hero.mutable_special_moves()->set_equipped_special_move_1(move.i_d());
    }
    if (const GearLoadout& move = loadout.equipped_special_move_2(); !move.i_d().empty()) {
        (*hero.mutable_special_moves()->mutable_progression())[move.i_d()] = move.level();
        hero.mutable_special_moves()->set_equipped_special_move_2(move.i_d());
    }
    return hero;
}

std::vector<CharactersManager::GearMessage> DescribeRunes(const CharacterLoadout& loadout) {
    std::vector<CharactersManager::GearMessage> runes;
    const auto add = [&](bool isThere, const GearLoadout& rune, const char* socket) {
        if (!isThere) return;
        auto& gear = runes.emplace_back();
        gear.set_i_d(rune.i_d());
        // The loadout has a single ID for each rune, so it serves as both the gear's own ID and
        // its template ID.
        gear.set_template_i_d(rune.i_d());
        gear.mutable_level()->set_level(rune.level());
        // Ties the rune to the hero: this is the same ID that Describe gives to the hero's
        // message.
        gear.mutable_equip()->set_equip_i_d(loadout.i_d());
        gear.mutable_equip()->set_socket_i_d(socket);
    };
    // Reading an unset rune is harmless, since protobuf then returns a default message. The flag
    // decides whether the rune is added.
    add(loadout.has_might_rune(), loadout.might_rune(), "might");
    add(loadout.has_resilience_rune(), loadout.resilience_rune(), "resilience");
    add(loadout.has_agility_rune(), loadout.agility_rune(), "agility");
    add(loadout.has_tactics_rune(), loadout.tactics_rune(), "tactics");
    return runes;
}

float HealthOf(const FightEncounterCharacter& character,
               const FightingManager::OpponentsData* opponentsData) {
    // The health recorded in opponentsData comes first, then the encounter's starting health, then
    // 1. With 0.25 recorded and 0.8 at the start the result is 0.25; if the record has no health,
    // it is 0.8. Records are matched by template ID, so two opponents with the same template both
    // get the first match.
    if (opponentsData) {
        const auto left =
            std::ranges::find(*opponentsData, character.character_loadout().template_(),
                              &FightResolveCharacter::character);
        if (left != opponentsData->end() && left->has_health()) return AsFloat(left->health());
    }
    return character.has_starting_health() ? AsFloat(character.starting_health()) : 1;
}

}  // namespace

CharacterWithHealthPtr FightingManager::GetFightEncounterOpponent(
    const FightEncounterCharacter& character, const OpponentsData* opponentsData) const {
    const CharacterLoadout& loadout = character.character_loadout();
    // Only template, cosmetic, level and health are used. Moves, runes and buffs need the version
    // with full details.
    return ShowOpponent(loadout.template_(), loadout.cosmetic(),
                        heroes::CharacterProxyData(loadout.level(), 0, 0),
                        HealthOf(character, opponentsData));
}

CharacterWithHealthPtr FightingManager::ShowOpponent(const std::string& templateID,
                                                     const std::string& cosmetic,
                                                     const heroes::CharacterProxyData& progression,
                                                     float health) const {
    // Returns null for a missing template, for a proxy that couldn't be made and for a
    // base::Exception. Other exceptions pass through to the caller.
    if (templateID.empty()) return nullptr;
    try {
        auto hero = Root().MustGetManagerOfType<CharactersManager>().CreateCharacterProxy(
            templateID, cosmetic, progression);
        if (!hero) return nullptr;
        return std::make_shared<const CharacterWithHealth>(std::move(hero), health);
    } catch (const base::Exception& error) {  // an unknown cosmetic must not hide the others
        Logger().Logf(platform::LogLevel::Warn,
                      "FightingManager: failed to create the opponent {0}: {1}", templateID,
                      error.what());
        return nullptr;
    }
}

// Unlike ShowOpponent, this catches nothing, so an error while building the snapshot reaches the
// caller.
CharacterWithHealthPtr FightingManager::GetFightEncounterOpponentWithFullDetails(
    const FightEncounterCharacter& character, const OpponentsData* opponentsData) const {
    const CharacterLoadout& loadout = character.character_loadout();
    if (loadout.template_().empty()) return nullptr;
    auto hero = Root().MustGetManagerOfType<CharactersManager>().CreateDisposableCharacterSnapshot(
        Describe(loadout),
        std::make_shared<const CharactersManager::BuffTemplatesContainer>(
            character.buff_templates()),
        DescribeRunes(loadout));
    if (!hero) return nullptr;
    return std::make_shared<const CharacterWithHealth>(std::move(hero),
                                                       HealthOf(character, opponentsData));
}

std::vector<FightingManager::TrialTierFight> FightingManager::GetTrialTierOpponents(
    const TrialState& state) const {
    // There is one entry for each fight of the state, in the same order, even if an opponent is
    // null.
    std::vector<TrialTierFight> fights;
    for (const auto& fight : state.fights()) {
        const auto opponent = [&](bool isBench) {
            // Takes the first opponent whose bench flag matches: false finds the main opponent,
            // true the one on the bench. If there is none, that side of the fight is null.
            const auto found =
                std::ranges::find(fight.opponents(), isBench, &OpponentCharacter::bench);
            return found == fight.opponents().end() ? nullptr : BuildTrialOpponent(*found);
        };
        fights.push_back(
            {fight.index(), fight.won(), fight.current(), opponent(false), opponent(true)});
    }
    return fights;
}

CharacterWithHealthPtr FightingManager::BuildTrialOpponent(
    const OpponentCharacter& opponent) const {
    if (opponent.template_().empty()) return nullptr;
    // No opponentsData is passed on here, so the health is the encounter character's starting
    // health or 1. The opponent's own health field is read only in the fallback below.
    if (opponent.has_encounter_character()) {
        return GetFightEncounterOpponentWithFullDetails(opponent.encounter_character());
    }
    return ShowOpponent(opponent.template_(), "",
                        heroes::CharacterProxyData(opponent.level(), 0, opponent.power()),
                        opponent.has_health() ? AsFloat(opponent.health()) : 1);
}

CharactersWithHealth FightingManager::GetAllOpponents(const missions::MissionPtr& mission,
                                                      bool uniqueTemplates) const {
    // The result follows the order of the map's nodes, with the main opponent before the one on
    // the bench. For fights A, B and A, C it is A, B, A, C, or A, B, C with uniqueTemplates. The
    // first occurrence is kept, so its level, cosmetic and health are the ones shown.
    CharactersWithHealth all;
    if (!mission || !mission->Map()) return all;
    const auto add = [&](const FightEncounterCharacter& character) {
        auto opponent = GetFightEncounterOpponent(character);
        if (!opponent) return;
        // The ID is stored in the lambda itself, so the comparison doesn't depend on the pointer
        // that is moved into the list afterwards.
        const auto isSame = [id = opponent->TemplateID()](const auto& other) {
            return other->TemplateID() == id;
        };
        if (uniqueTemplates && std::ranges::any_of(all, isSame)) return;
        all.push_back(std::move(opponent));
    };
    for (const auto& node : mission->Map()->Nodes()) {
        const auto encounter = GetFightEncounter(*node);
        // Nodes that aren't fights are skipped.
        if (!encounter) continue;
        add(encounter->main_character());
        // An encounter without a bench opponent gives a default message here. Its template ID is
        // empty, so it becomes null and is not added.
        add(encounter->bench_character());
    }
    return all;
}

}  // namespace modes
