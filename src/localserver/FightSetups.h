#pragma once

#include <functional>
#include <span>
#include <string>

#include "trov/assets/characters/common/characters.fwd.h"
#include "trov/assets/fighting/common/character.fwd.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "trov/services/characters/common/v1/characters_codegen.fwd.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"
#include "zek/assets/buffs/common/buffs.fwd.h"

namespace localserver {

class AssetsService;
class CharactersService;
class GearsService;
class Player;
class Server;

/// Makes the setups of all fights, of whatever kind, out of the heroes in the config data. Their
/// stats are those that the heroes' pages show, with the bonuses of their runes' sets and without
/// the buffs that end.
class FightSetups {
public:
    using FightSetup = trov::services::fighting::common::v1::FightSetup;
    using FightSetupTeam = trov::services::fighting::common::v1::FightSetupTeam;
    using FightSetupCharacter = trov::services::fighting::common::v1::FightSetupCharacter;
    using FightEncounter = trov::assets::fighting::common::encounters::FightEncounter;
    using FightEncounterCharacter =
        trov::assets::fighting::common::encounters::FightEncounterCharacter;
    /// What a fight's rules make of a hero; none leaves it as it is.
    using Adapt = std::function<void(trov::assets::fighting::common::CharacterLoadout&)>;

    explicit FightSetups(Server& server);

    /// A new fight, on the left against the right. `environment` is the arena's id; an empty one
    /// stands for the courtyard.
    FightSetup Make(FightSetupTeam left, FightSetupTeam right, const std::string& environment);
    /// A fight by the rules of an encounter, against its opponents.
    FightSetup Make(FightSetupTeam left, const FightEncounter& encounter);

    /// The player's heroes by their ids: the first fights, the second waits on the bench. Within a
    /// step of the player's.
    FightSetupTeam TeamOf(Player& player, std::span<const std::string> heroIDs,
                          const Adapt& adapt = {});
    /// The encounter's opponents, played by the computer.
    FightSetupTeam OpponentsIn(const FightEncounter& encounter);
    /// A fighter of content. Without special moves in its loadout it has the first two of its
    /// template. It may have more buffs than by itself.
    FightSetupCharacter Fighter(const FightEncounterCharacter& character);
    FightSetupCharacter Fighter(const FightEncounterCharacter& character,
                                const zek::assets::buffs::common::BuffTemplatesContainer& buffs);

private:
    /// What its runes, its abilities and its moves add to a fighter.
    void AddStrength(const trov::assets::characters::common::Template& hero,
                     const trov::assets::fighting::common::CharacterLoadout& loadout,
                     trov::services::characters::common::v1::Stats& stats);

    AssetsService& _assets;
    CharactersService& _characters;
    GearsService& _gears;
};

}  // namespace localserver
