#include "localserver/DuelSetups.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/AssetsService.h"
#include "localserver/DuelRegions.h"
#include "localserver/FightSetups.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "localserver/trials.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"

namespace localserver {

using namespace trov::services::duels::game::v1;
using trov::assets::characters::common::Template;
using trov::assets::fighting::common::encounters::FightEncounter;
using trov::assets::fighting::common::encounters::FightEncounterCharacter;
using trov::services::fighting::common::v1::FightSetupCharacter;
using trov::services::fighting::common::v1::FightSetupSocket;
using trov::services::fighting::common::v1::FightSetupTeam;

namespace {

/// What a mode fixes or allows, by the ids of its stats.
constexpr const char *MaxLevel = "ml", *OversurgeLevel = "osg", *MaxOversurgeLevel = "mosg",
                     *SpecialMoveLevel = "sl", *MaxSpecialMoveLevel = "msl";

}  // namespace

DuelSetups::DuelSetups(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _fights(server.Get<FightSetups>()),
      _profiles(server.Get<ProfileService>()) {}

DuelSetup DuelSetups::Make(const Side& host, const Side& guest, const std::string& region,
                           const GameMode* mode) {
    const auto team = [&](const Side& side) {
        FightSetupTeam heroes = side.IsComputer ? ComputersTeam(side.Heroes) : PlayersTeam(side);
        heroes.set_player_name(_profiles.NameOf(side.PlayerID));
        if (mode) {
            *heroes.mutable_main() = InMode(heroes.main(), *mode);
            if (heroes.has_bench()) *heroes.mutable_bench() = InMode(heroes.bench(), *mode);
        }
        return heroes;
    };
    DuelSetup setup;
    *setup.mutable_fight_setup() = _fights.Make(team(host), team(guest), "");
    DuelRoomSetup& room = *setup.mutable_room_setup();
    room.set_room_i_d(base::NewGuid());
    room.set_region(region);
    room.set_host_i_d(host.PlayerID);
    room.set_guest_i_d(guest.PlayerID);
    room.set_is_bot_match(host.IsComputer || guest.IsComputer);
    for (const Side* const side : {&host, &guest}) {
        if (side->IsComputer) continue;
        auto& duel = _server.Players.Find(side->PlayerID)->State<SavedDuel>();
        duel.set_fight_i_d(setup.fight_setup().fight_i_d());
        duel.set_game_mode(mode ? mode->id() : "");
    }
    return setup;
}

/// The heroes as the server knows them, whatever the client says of their strength.
FightSetupTeam DuelSetups::PlayersTeam(const Side& side) {
    Player* const player = _server.Players.Find(side.PlayerID);
    if (!player) throw BadRequest("there is no such player");
    std::vector<std::string> heroIDs{side.Heroes.main_character().character_i_d()};
    if (side.Heroes.has_bench_character()) {
        heroIDs.push_back(side.Heroes.bench_character().character_i_d());
    }
    return _fights.TeamOf(*player, heroIDs);
}

/// The hero at the levels that the mode fixes or allows.
FightSetupCharacter DuelSetups::InMode(const FightSetupCharacter& hero, const GameMode& mode) {
    const auto stat = [&mode](const char* id) {
        const auto found = std::ranges::find(mode.fixed_stats(), id,
                                             [](const auto& each) { return each.stat_id(); });
        return found == mode.fixed_stats().end() ? 0 : found->value();
    };
    const auto levelIn = [&stat](int32_t own, int32_t fixed, const char* maximum) {
        const int32_t level = fixed > 0 ? fixed : own;
        const int32_t most = stat(maximum);
        return most > 0 ? std::min(level, most) : level;
    };
    FightEncounterCharacter same;
    auto& loadout = *same.mutable_character_loadout();
    loadout.set_i_d(hero.identifier());
    loadout.set_template_(hero.template_i_d());
    loadout.set_level(levelIn(hero.level(), mode.fixed_level(), MaxLevel));
    loadout.set_sig_ability_level(
        levelIn(hero.sig_ability_level(), stat(OversurgeLevel), MaxOversurgeLevel));
    const auto equip = [&](const FightSetupSocket& move, auto& slot) {
        slot.set_i_d(move.template_i_d());
        slot.set_level(move.gear_level() > 0
                           ? levelIn(move.gear_level(), stat(SpecialMoveLevel), MaxSpecialMoveLevel)
                           : 0);
    };
    equip(hero.special_move1(), *loadout.mutable_equipped_special_move_1());
    equip(hero.special_move2(), *loadout.mutable_equipped_special_move_2());
    return _fights.Fighter(same);
}

FightSetupTeam DuelSetups::ComputersTeam(const LobbySetup& heroes) {
    const auto fighter = [](const LobbyCharacter& hero) {
        FightEncounterCharacter character;
        auto& loadout = *character.mutable_character_loadout();
        loadout.set_template_(hero.character_template_i_d());
        loadout.set_level(hero.level());
        return character;
    };
    FightEncounter opponents;
    *opponents.mutable_main_character() = fighter(heroes.main_character());
    *opponents.mutable_bench_character() = fighter(heroes.bench_character());
    return _fights.OpponentsIn(opponents);
}

LobbySetup DuelSetups::HeroesAgainst(const LobbySetup& opponent) {
    std::vector<std::string> templates;
    for (const auto& [id, hero] : _assets.All<Template>()) {
        if (hero->ownable() && !hero->killswitched()) templates.push_back(id);
    }
    std::ranges::shuffle(templates, _random);
    LobbySetup heroes;
    const auto choose = [&](const LobbyCharacter& match, LobbyCharacter& hero) {
        if (templates.empty()) throw Error(grpc::INTERNAL, "there are no heroes to fight with");
        hero.set_character_template_i_d(templates.back());
        hero.set_level(std::max(1, match.level()));
        hero.set_power_level(match.power_level());
        templates.pop_back();
    };
    choose(opponent.main_character(), *heroes.mutable_main_character());
    if (opponent.has_bench_character() && !templates.empty()) {
        choose(opponent.bench_character(), *heroes.mutable_bench_character());
    }
    return heroes;
}

std::string DuelSetups::PickRegion(const PlayerPrivateData& host, const PlayerPrivateData& guest) {
    const auto pings = [](const PlayerPrivateData& player) {
        return DuelRegions::Pings(player.pings().begin(), player.pings().end());
    };
    return DuelRegions::PickRegion(pings(host), pings(guest));
}

}  // namespace localserver
