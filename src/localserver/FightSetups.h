#pragma once

#include <functional>
#include <span>
#include <string>

#include "lattix/assets/lattix/common/qasset.fwd.h"
#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/assets/fighting/common/character.fwd.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "trov/services/characters/common/v1/characters.fwd.h"
#include "trov/services/characters/common/v1/characters_codegen.fwd.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"
#include "zek/assets/buffs/common/buffs.fwd.h"
#include "zek/assets/curves/common/curves.fwd.h"

namespace localserver {

class AssetsService;
class BuffsService;
class CharactersService;
class GearsService;
class Player;
class Server;

/// Returns the value at a level as a fixed-point number. The curve consists of polynomials for one
/// or more ranges of levels.
int64_t ValueAt(const zek::assets::curves::common::FixedCurve& curve, int32_t level);

/// Creates the setups of all kinds of fights from the heroes in the config data. The fighters'
/// stats equal those shown on the heroes' pages, plus the bonuses of rune sets and percentages.
class FightSetups {
public:
    using FightSetup = trov::services::fighting::common::v1::FightSetup;
    using FightSetupTeam = trov::services::fighting::common::v1::FightSetupTeam;
    using FightSetupCharacter = trov::services::fighting::common::v1::FightSetupCharacter;
    using FightEncounter = trov::assets::fighting::common::encounters::FightEncounter;
    using FightEncounterCharacter =
        trov::assets::fighting::common::encounters::FightEncounterCharacter;
    /// Adapts a hero to the rules of a fight. If empty, the hero isn't changed.
    using Adapt = std::function<void(trov::assets::fighting::common::CharacterLoadout&)>;

    explicit FightSetups(Server& server);

    /// Creates a fight between two teams. `environment` is the id of the arena; if empty, the
    /// courtyard is used.
    FightSetup Make(FightSetupTeam left, FightSetupTeam right, const std::string& environment);
    /// Creates a fight against the opponents of an encounter, following its rules.
    FightSetup Make(FightSetupTeam left, const FightEncounter& encounter);

    /// Returns a team made from the player's heroes with these ids: the first one fights, the
    /// second one waits on the bench. Call within a step of the player.
    FightSetupTeam TeamOf(Player& player, std::span<const std::string> heroIDs,
                          const Adapt& adapt = {});
    /// Returns the opponents of the encounter as a team played by the computer.
    FightSetupTeam OpponentsIn(const FightEncounter& encounter);
    /// Returns a fighter defined in the config data, optionally with additional buffs. If the
    /// loadout has no special moves, the fighter has the first two of its template.
    FightSetupCharacter Fighter(const FightEncounterCharacter& character);
    FightSetupCharacter Fighter(const FightEncounterCharacter& character,
                                const zek::assets::buffs::common::BuffTemplatesContainer& buffs);

private:
    /// Returns the simulation's prototype for the hero in this costume. Costumes without their own
    /// prototype fight in the hero's default look.
    lattix::assets::lattix::common::QAsset PrototypeOf(
        const trov::assets::characters::common::Template& hero, const std::string& costume);
    /// Adds the scripts that the hero has in every fight. They are the hero's own buffs, because
    /// online fights ignore those of the team and of the whole fight.
    void AddScripts(FightSetupCharacter& fighter);
    /// Adds the bonuses of the hero's runes, abilities and special moves to the stats.
    void AddStrength(const trov::assets::characters::common::Template& hero,
                     const trov::assets::fighting::common::CharacterLoadout& loadout,
                     trov::services::characters::common::v1::Stats& stats);

    /// Returns the player's active buffs that apply to the hero.
    zek::assets::buffs::common::BuffTemplatesContainer ActiveBuffsOf(
        Player& player, const trov::services::characters::common::v1::Character& hero);

    AssetsService& _assets;
    BuffsService& _buffs;
    CharactersService& _characters;
    GearsService& _gears;
};

}  // namespace localserver
