/*
 * Turns the two sides of a duel into a DuelSetup, and picks the arena, the computer's heroes and
 * its profile. A person's team is built from the heroes stored on the server, a computer's from
 * the heroes in its lobby setup; in Make, both pass through the same adapt step, which applies the
 * game mode. Make also records the fight in the state of each human player. Check tests a side
 * without making a duel, and HeroesAgainst draws a computer's heroes to match an opponent's.
 */
#include "localserver/DuelSetups.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "base/Guid.h"
#include "localserver/AssetsService.h"
#include "localserver/DuelRegions.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "localserver/trials.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "trov/assets/ai_profiles/client/ai_profiles.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/environments/common/environments.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"

namespace localserver {

using namespace trov::services::duels::game::v1;
using trov::assets::characters::common::Template;
using trov::assets::fighting::common::CharacterLoadout;
using trov::assets::fighting::common::encounters::FightEncounter;
using trov::assets::fighting::common::encounters::FightEncounterCharacter;
using trov::services::fighting::common::v1::FightSetupTeam;

namespace {

/// Ids of the stats that a game mode fixes or limits.
constexpr const char *MaxRarity = "max_rarity", *MaxLevel = "ml", *OversurgeLevel = "osg",
                     *MaxOversurgeLevel = "mosg", *SpecialMoveLevel = "sl",
                     *MaxSpecialMoveLevel = "msl";

// Returns 0 if the mode doesn't have the stat, which callers take as neither fixed nor limited.
int32_t StatOf(const DuelSetups::GameMode& mode, const char* id) {
    const auto found =
        std::ranges::find(mode.fixed_stats(), id, [](const auto& each) { return each.stat_id(); });
    return found == mode.fixed_stats().end() ? 0 : found->value();
}

/// Applies the levels that the mode fixes, and its limits, to a hero.
void BringTo(const DuelSetups::GameMode& mode, CharacterLoadout& hero) {
    // A fixed level replaces the hero's own, and the maximum then caps either; 0 or less means
    // that the mode doesn't set one. With a maximum of 30, an own level of 40 becomes 30, and a
    // fixed level of 25 gives 25 whatever the own level is.
    const auto levelIn = [&mode](int32_t own, int32_t fixed, const char* maximum) {
        const int32_t level = fixed > 0 ? fixed : own;
        const int32_t most = StatOf(mode, maximum);
        return most > 0 ? std::min(level, most) : level;
    };
    hero.set_level(levelIn(hero.level(), mode.fixed_level(), MaxLevel));
    hero.set_sig_ability_level(
        levelIn(hero.sig_ability_level(), StatOf(mode, OversurgeLevel), MaxOversurgeLevel));
    for (auto* const move :
         {hero.mutable_equipped_special_move_1(), hero.mutable_equipped_special_move_2()}) {
        // A move below level 1 stays as it is. Otherwise a mode that fixes the level at 5 would
        // raise such a move from 0 to 5.
        if (move->level() < 1) continue;
        move->set_level(
            levelIn(move->level(), StatOf(mode, SpecialMoveLevel), MaxSpecialMoveLevel));
    }
}

/// Picks one of the arenas that allow duels. Returns an empty string if there are none.
std::string PickArena(AssetsService& assets, std::mt19937& random) {
    auto arenas = assets.All<trov::assets::environments::common::Environment>();
    std::erase_if(arenas, [](const auto& each) { return !each.second->allowed_in_p_v_p(); });
    // The range below includes both ends, so four arenas give 0 to 3. With none, size() - 1 would
    // wrap around to a huge number.
    if (arenas.empty()) return "";
    std::uniform_int_distribution<size_t> any(0, arenas.size() - 1);
    return std::next(arenas.begin(), any(random))->first;
}

}  // namespace

DuelSetups::DuelSetups(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _fights(server.Get<FightSetups>()),
      _profiles(server.Get<ProfileService>()) {}

DuelSetup DuelSetups::Make(const Side& host, const Side& guest, const std::string& region,
                           const GameMode* mode) {
    const auto adapt = [mode](CharacterLoadout& hero) {
        if (mode) BringTo(*mode, hero);
    };
    // Each team is built with a view of the other side, because the computer's profile depends on
    // the skill of its opponent.
    const auto team = [&](const Side& side, const Side& opponent) {
        FightSetupTeam heroes = side.IsComputer
                                    ? ComputersTeam(side.Heroes, adapt, opponent.PlayerID)
                                    : PlayersTeam(side, adapt);
        heroes.set_player_name(_profiles.NameOf(side.PlayerID));
        return heroes;
    };
    DuelSetup setup;
    *setup.mutable_fight_setup() =
        _fights.Make(team(host, guest), team(guest, host), PickArena(_assets, _random));
    DuelRoomSetup& room = *setup.mutable_room_setup();
    room.set_room_i_d(base::NewGuid());
    room.set_region(region);
    room.set_host_i_d(host.PlayerID);
    room.set_guest_i_d(guest.PlayerID);
    room.set_is_bot_match(host.IsComputer || guest.IsComputer);
    for (const Side* const side : {&host, &guest}) {
        if (side->IsComputer) continue;
        // Find isn't checked for null, because PlayersTeam has already looked up the same player
        // and throws if there is none. This loop therefore has to stay after the teams are built.
        auto& duel = _server.Players.Find(side->PlayerID)->State<SavedDuel>();
        duel.set_fight_i_d(setup.fight_setup().fight_i_d());
        duel.set_game_mode(mode ? mode->id() : "");
    }
    return setup;
}

void DuelSetups::Check(const Side& player) {
    // The team itself is dropped. The call is made for its exceptions, such as the one for an
    // unknown player.
    PlayersTeam(player, {});
    // These numbers come from the client, and the opponent's screen shows them.
    const auto isSound = [](const LobbyCharacter& hero) {
        constexpr int32_t mostPower = 1'000'000, mostLevels = 1000;
        return hero.power_level() >= 0 && hero.power_level() <= mostPower && hero.level() >= 0 &&
               hero.level() <= mostLevels && hero.oversurge_level() >= 0 &&
               hero.oversurge_level() <= mostLevels;
    };
    // A missing bench hero reads as one with zeros everywhere, which passes, so it needs no test
    // of its own.
    if (!isSound(player.Heroes.main_character()) || !isSound(player.Heroes.bench_character())) {
        throw BadRequest("a hero has impossible levels");
    }
}

/// Uses the heroes as stored on the server, whatever levels the client has sent.
FightSetupTeam DuelSetups::PlayersTeam(const Side& side, const FightSetups::Adapt& adapt) {
    Player* const player = _server.Players.Find(side.PlayerID);
    if (!player) throw BadRequest("there is no such player");
    std::vector<std::string> heroIDs{side.Heroes.main_character().character_i_d()};
    if (side.Heroes.has_bench_character()) {
        heroIDs.push_back(side.Heroes.bench_character().character_i_d());
    }
    return _fights.TeamOf(*player, heroIDs, adapt);
}

// A computer's heroes aren't looked up in a player's data: their levels and moves come from the
// lobby setup. They are put into an encounter together with a profile, and FightSetups makes the
// team from that.
FightSetupTeam DuelSetups::ComputersTeam(const LobbySetup& heroes, const FightSetups::Adapt& adapt,
                                         const std::string& opponentID) {
    const auto fighter = [&](const LobbyCharacter& hero) {
        FightEncounterCharacter character;
        CharacterLoadout& loadout = *character.mutable_character_loadout();
        loadout.set_template_(hero.character_template_i_d());
        loadout.set_cosmetic(hero.character_cosmetic_i_d());
        loadout.set_level(hero.level());
        loadout.set_sig_ability_level(hero.oversurge_level());
        const auto equip = [](const LobbySpecialMove& move, auto& slot) {
            slot.set_i_d(move.special_move_i_d());
            slot.set_level(move.level());
        };
        equip(hero.special_move_1(), *loadout.mutable_equipped_special_move_1());
        equip(hero.special_move_2(), *loadout.mutable_equipped_special_move_2());
        adapt(loadout);
        return character;
    };
    FightEncounter opponents;
    *opponents.mutable_main_character() = fighter(heroes.main_character());
    if (heroes.has_bench_character()) {
        *opponents.mutable_bench_character() = fighter(heroes.bench_character());
    }
    opponents.mutable_ai_profile()->set_i_d(ProfileAgainst(opponentID));
    return _fights.OpponentsIn(opponents);
}

std::string DuelSetups::ProfileAgainst(const std::string& playerID) {
    std::map<int64_t, std::string> byDifficulty;
    for (const auto& [id, profile] : _assets.All<trov::assets::ai_profiles::client::AIProfile>()) {
        // The map sorts the profiles by difficulty. If two have the same difficulty, the later one
        // replaces the earlier.
        byDifficulty[profile->difficulty().value()] = id;
    }
    if (byDifficulty.empty()) return "";
    Player* const player = _server.Players.Find(playerID);
    const int32_t skill = player ? std::min(player->State<SavedDuel>().skill(), MaxSkill) : 0;
    const auto count = static_cast<ptrdiff_t>(byDifficulty.size());
    // Spreads the skills from 0 to MaxSkill evenly over the profiles. If MaxSkill were 9, with 5
    // profiles, skill 3 would give 15 / 10 = 1, the second profile, and skill 9 would give 45 / 10
    // = 4, the last. Dividing by MaxSkill + 1 keeps the index below the count.
    return std::next(byDifficulty.begin(), skill * count / (MaxSkill + 1))->second;
}

LobbySetup DuelSetups::HeroesAgainst(const LobbySetup& opponent, const GameMode* mode) {
    const int32_t maxRarity = mode ? StatOf(*mode, MaxRarity) : 0;
    using Hero = std::pair<std::string, std::shared_ptr<const Template>>;
    std::vector<Hero> heroes;
    for (const auto& [id, hero] : _assets.All<Template>()) {
        const bool isTooRare = maxRarity > 0 && hero->rarity() > maxRarity;
        if (hero->ownable() && !hero->killswitched() && !isTooRare) heroes.emplace_back(id, hero);
    }
    std::ranges::shuffle(heroes, _random);
    LobbySetup team;
    const auto choose = [&](const LobbyCharacter& match, LobbyCharacter& hero) {
        if (heroes.empty()) throw Error(grpc::INTERNAL, "there are no heroes to fight with");
        // This is a copy, so it stays valid when the hero is removed from the list below.
        const auto [id, chosen] = heroes.back();
        hero.set_character_template_i_d(id);
        hero.set_level(std::max(1, match.level()));
        hero.set_oversurge_level(match.oversurge_level());
        // The hero has its own special moves, at the levels of the opponent's.
        const auto equip = [&](int index, const LobbySpecialMove& other, auto mutableMove) {
            // The move comes as a function, because calling mutable_special_move_1() or its
            // sibling creates the move. A hero with a single special move thus gets no empty
            // second one.
            if (index >= chosen->special_moves_size()) return;
            LobbySpecialMove& move = *mutableMove();
            move.set_special_move_i_d(chosen->special_moves(index).special_move_i_d());
            move.set_level(std::max(1, other.level()));
        };
        equip(0, match.special_move_1(), [&] { return hero.mutable_special_move_1(); });
        equip(1, match.special_move_2(), [&] { return hero.mutable_special_move_2(); });
        // A team can't contain two variants of the same hero.
        heroes.pop_back();
        // Heroes without a name key don't count as variants of each other; comparing empty keys
        // would remove all of them at once.
        std::erase_if(heroes, [&](const Hero& other) {
            return !chosen->name_key().empty() && other.second->name_key() == chosen->name_key();
        });
    };
    choose(opponent.main_character(), *team.mutable_main_character());
    // The first choice can use up the list. The computer then fights with one hero, whereas choose
    // would throw.
    if (opponent.has_bench_character() && !heroes.empty()) {
        choose(opponent.bench_character(), *team.mutable_bench_character());
    }
    return team;
}

std::string DuelSetups::PickRegion(const PlayerPrivateData& host, const PlayerPrivateData& guest) {
    const auto pings = [](const PlayerPrivateData& player) {
        // Copying into Pings sorts the regions by name, which the choice among equal pings relies
        // on; protobuf maps have no fixed order.
        return DuelRegions::Pings(player.pings().begin(), player.pings().end());
    };
    return DuelRegions::PickRegion(pings(host), pings(guest));
}

}  // namespace localserver
