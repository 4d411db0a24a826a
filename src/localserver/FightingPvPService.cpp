/*
 * Saves, returns and activates the defenders of players' missions. The constructor registers four
 * handlers, which keep everything in SavedDefenders, a part of the player's state with two maps
 * keyed by mission id: one for the defending heroes, one for the active missions. Saving and
 * activating are independent, as neither handler looks at the other's map. Reading takes the
 * owner's id from the request, so it can return another player's defenders.
 */
#include "localserver/FightingPvPService.h"

#include "localserver/CharactersService.h"
#include "localserver/Server.h"
#include "localserver/fights.pb.h"
#include "trov/services/fighting/game/v1/pvp.methods.h"

namespace localserver {

using namespace trov::services::fighting::game::v1;

FightingPvPService::FightingPvPService(Server& server) {
    server.Handle(FightingPvPServiceMethods::SaveDefendersForPvpMission,
                  [&heroes = server.Get<CharactersService>()](
                      const SaveDefendersForPvpMissionRequest& request, Player& player) {
                      // The lookups come before the first change, so if one throws, the defenders
                      // saved earlier stay as they were. Either hero of a pair may be missing.
                      for (const auto& each : request.defenders().defenders()) {
                          if (each.has_main_character_i_d())
                              heroes.Find(player, each.main_character_i_d());
                          if (each.has_bench_character_i_d())
                              heroes.Find(player, each.bench_character_i_d());
                      }
                      auto& all = *player.State<SavedDefenders>().mutable_defenders();
                      // A request without defenders removes the mission's entry; otherwise its
                      // list replaces the earlier one as a whole.
                      if (request.has_defenders()) {
                          all[request.mission_i_d()] = request.defenders();
                      } else {
                          all.erase(request.mission_i_d());
                      }
                      return SaveDefendersForPvpMissionResponse();
                  });
    server.Handle(
        FightingPvPServiceMethods::GetPvpMissionDefenders,
        [&players = server.Players](const GetPvpMissionDefendersRequest& request, Player&) {
            GetPvpMissionDefendersResponse reply;
            Player* const owner = players.Find(request.entity_i_d());
            if (!owner) throw BadRequest("there is no such player");
            const auto& all = owner->State<SavedDefenders>().defenders();
            // A mission without an entry isn't an error: the reply has no defenders, just as for a
            // saved but empty list.
            if (const auto found = all.find(request.mission_i_d()); found != all.end()) {
                *reply.mutable_defenders() = found->second.defenders();
            }
            return reply;
        });
    server.Handle(FightingPvPServiceMethods::ActivatePvpMission,
                  [](const ActivatePvpMissionRequest& request, Player& player) {
                      (*player.State<SavedDefenders>().mutable_active())[request.mission_i_d()] =
                          true;
                      return ActivatePvpMissionResponse();
                  });
    server.Handle(FightingPvPServiceMethods::DeactivatePvpMission,
                  [](const DeactivatePvpMissionRequest& request, Player& player) {
                      // Erasing the entry instead of storing false keeps only active missions in
                      // the map. An id that isn't there changes nothing.
                      player.State<SavedDefenders>().mutable_active()->erase(request.mission_i_d());
                      return DeactivatePvpMissionResponse();
                  });
}

}  // namespace localserver
