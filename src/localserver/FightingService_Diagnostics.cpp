/*
 * Starts and resolves fights whose teams are described in the request instead of in an encounter.
 * TeamOf and FighterOf check the request against the config data and turn it into the loadouts
 * that FightSetups expects, and Make then combines both teams. The fight's id is kept in
 * _debugFights until the fight is resolved. Since the checks throw BadRequest before that, a
 * refused request leaves no fight behind.
 */
#include <algorithm>
#include <utility>

#include "economy/assets/inventory/client/inventory.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/FightSetups.h"
#include "localserver/FightingService.h"
#include "localserver/Server.h"
#include "trov/assets/ai_profiles/client/ai_profiles.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/diagnostic/fighting.methods.h"
#include "zek/assets/buffs/common/buffs.pb.h"

namespace localserver {

using namespace trov::services::fighting::diagnostic;
using trov::assets::characters::common::SpecialMove;
using trov::assets::characters::common::Template;
using trov::assets::fighting::common::GearLoadout;

namespace {

// Requests have unsigned levels, but loadouts have signed ones. 2147483647 is the highest level
// that fits; 2147483648 would become negative in the cast, so it is refused.
int32_t LevelOf(uint32_t wanted) {
    if (!std::in_range<int32_t>(wanted)) {
        throw BadRequest("there is no such level: " + std::to_string(wanted));
    }
    return static_cast<int32_t>(wanted);
}

FightSetups::FightSetupCharacter FighterOf(const FightCharacter& wanted, FightSetups& setups,
                                           AssetsService& assets) {
    FightSetups::FightEncounterCharacter character;
    auto& loadout = *character.mutable_character_loadout();
    loadout.set_template_(wanted.template_i_d());
    loadout.set_level(LevelOf(wanted.level()));
    loadout.set_sig_ability_level(LevelOf(wanted.sig_ability_level()));
    const auto hero = assets.Find<Template>(wanted.template_i_d());
    if (!hero) throw BadRequest("there is no such hero: " + wanted.template_i_d());
    const std::string& look = wanted.cosmetic();
    // An empty look is valid and means that no costume was chosen, so only other ids are looked
    // up.
    if (!look.empty() && !assets.Find<economy::assets::inventory::client::Item>(look)) {
        throw BadRequest("there is no such skin: " + look);
    }
    loadout.set_cosmetic(look);
    // Fills one slot of the loadout, but only with a move from the hero's own template. If the
    // move or its level is refused, the exception discards the whole unfinished loadout.
    const auto equip = [&](const FightSuperMove& move, GearLoadout& slot) {
        if (std::ranges::find(hero->special_moves(), move.i_d(), &SpecialMove::special_move_i_d) ==
            hero->special_moves().end()) {
            throw BadRequest(wanted.template_i_d() + " has no such special move: " + move.i_d());
        }
        slot.set_i_d(move.i_d());
        slot.set_level(LevelOf(move.level()));
    };
    // Calling mutable_equipped_special_move_1() would mark the slot as present, so it happens only
    // for a chosen move. If both slots stay unset, Fighter() picks the moves from the template.
    if (!wanted.super_move1().i_d().empty()) {
        equip(wanted.super_move1(), *loadout.mutable_equipped_special_move_1());
    }
    if (!wanted.super_move2().i_d().empty()) {
        equip(wanted.super_move2(), *loadout.mutable_equipped_special_move_2());
    }
    // Presence is checked rather than the value, so a request can tell an explicit health of zero
    // from none at all.
    if (wanted.has_starting_health()) {
        *character.mutable_starting_health() = wanted.starting_health();
    }
    zek::assets::buffs::common::BuffTemplatesContainer buffs;
    for (const std::string& id : wanted.buff_template_i_ds()) {
        const auto buff = assets.Find<zek::assets::buffs::common::BuffTemplate>(id);
        if (!buff) throw BadRequest("there is no such buff: " + id);
        *buffs.add_templates() = *buff;
    }
    return setups.Fighter(character, buffs);
}

FightSetups::FightSetupTeam TeamOf(const FightTeam& wanted, FightSetups& setups,
                                   AssetsService& assets) {
    FightSetups::FightSetupTeam team;
    *team.mutable_main() = FighterOf(wanted.main(), setups, assets);
    // An empty template id means that nobody is on the bench. The main fighter has no such
    // exception and always goes through the checks.
    if (!wanted.bench().template_i_d().empty()) {
        *team.mutable_bench() = FighterOf(wanted.bench(), setups, assets);
    }
    if (const std::string& id = wanted.a_i_profile_id(); !id.empty()) {
        const auto profile = assets.Find<trov::assets::ai_profiles::client::AIProfile>(id);
        if (!profile) throw BadRequest("there is no such opponent: " + id);
        // The difficulty is copied from the config data, so requests choose it only through the
        // profile. Without a profile id, the team has no AI profile.
        team.mutable_ai_profile()->set_i_d(id);
        *team.mutable_ai_profile()->mutable_difficulty() = profile->difficulty();
    }
    return team;
}

}  // namespace

void FightingService::HandleDiagnostics(Server& server) {
    server.Handle(DebugFightingServiceMethods::DebugStartFight,
                  [this](const DebugStartFightRequest& request, Player& player) {
                      auto setup = _setups.Make(TeamOf(request.left_team(), _setups, _assets),
                                                TeamOf(request.right_team(), _setups, _assets),
                                                request.environment());
                      setup.set_skip_intros(request.skip_intros());
                      setup.set_hide_h_u_d(request.hide_h_u_d());
                      // The fight is stored together with the player's id, so another player can't
                      // resolve it. Unlike standalone fights, several of them can be in progress
                      // for one player.
                      _debugFights.emplace(player.Id(), setup.fight_i_d());
                      return setup;
                  });
    server.Handle(DebugFightingServiceMethods::DebugResolveFight,
                  [this](const DebugResolveFightRequest& request, Player& player) {
                      const std::string& id = request.resolve_data().fight_i_d();
                      // Erasing checks and ends the fight in one go: it returns 0 for an unknown
                      // fight, one of another player or one that has already been resolved.
                      if (!_debugFights.erase({player.Id(), id})) {
                          throw BadRequest("this fight isn't being fought");
                      }
                      DebugResolveFightResponse reply;
                      reply.set_fight_i_d(id);
                      reply.set_upload_replay(true);
                      reply.set_upload_combat_log(true);
                      return reply;
                  });
}

}  // namespace localserver
