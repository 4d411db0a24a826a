/*
 * Takes a player's report of how a duel ended and settles it against the duel saved in that
 * player's state. The handler counts the fight, moves the player's skill by one, closes the saved
 * duel and, unless the player abandoned it, counts objectives and gives rewards. What later steps
 * need from the saved duel has to be read before it is cleared.
 */
#include "localserver/DuelsService.h"

#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/DuelSetups.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/LevelRewardsService.h"
#include "localserver/MissionMessages.h"
#include "localserver/ObjectivesService.h"
#include "localserver/Server.h"
#include "localserver/trials.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "trov/assets/duels/common/objectives/objectives.pb.h"
#include "trov/services/duels/game/v1/duels.methods.h"

namespace localserver {

using namespace trov::services::duels::game::v1;
using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
using multiplayer::assets::matchmaking::common::GameMode;
using trov::assets::duels::common::objectives::DuelsPlayObjective;

DuelsService::DuelsService(Server& server) {
    server.Handle(
        DuelsServiceMethods::ResolveDuel,
        [&assets = server.Get<AssetsService>(), &brokerage = server.Get<BrokerageService>(),
         &levels = server.Get<LevelRewardsService>(),
         &leaderboards = server.Get<LeaderboardsService>(),
         &objectives = server.Get<ObjectivesService>()](const ResolveDuelRequest& request,
                                                        Player& player) {
            auto& duel = player.State<SavedDuel>();
            const std::string& fightID = request.resolve_data().fight_i_d();
            // Clearing a duel leaves its saved id empty, so a report without an id would otherwise
            // match a player who isn't in a duel. A second report of the same duel fails here too,
            // which keeps its rewards from being given twice.
            if (fightID.empty() || fightID != duel.fight_i_d()) {
                throw BadRequest("this duel isn't being fought: " + fightID);
            }
            // A state other than success counts as a loss.
            const bool isWon = request.resolve_state() == RESOLVE_STATE_SUCCESS;
            leaderboards.Count(player, "fights-played");
            if (isWon) leaderboards.Count(player, "fights-won");
            objectives.CountFight(player, request.resolve_data());
            ResolveDuelResponse reply;
            reply.set_fight_i_d(fightID);
            reply.set_upload_replay(true);
            // This must be a copy, because a reference would read the cleared duel further down.
            const std::string gameMode = duel.game_mode();
            // The skill stays between 0 and MaxSkill: a win at 7 stays at 7, a loss at 0 stays at
            // 0, and a loss at 4 gives 3.
            const int32_t skill =
                std::clamp(duel.skill() + (isWon ? 1 : -1), 0, DuelSetups::MaxSkill);
            duel.Clear();
            duel.set_skill(skill);
            // Otherwise players could collect the reward for a loss by leaving every duel at once.
            if (request.resolve_data().abandoned()) return reply;
            // The mode's name is compared as a whole, and an empty glob or "*" accepts every mode.
            objectives.Count(player, "duels:play", [&](const auto& data) {
                const auto goal = UnpackAny<DuelsPlayObjective>(data);
                return goal && (isWon || !goal->wins_only()) &&
                       (goal->game_mode_glob().empty() || goal->game_mode_glob() == "*" ||
                        goal->game_mode_glob() == gameMode);
            });
            auto rewards = levels.Earn(player, isWon ? 50 : 20);
            // Without such a mode, the player still gets what Earn returned.
            if (const auto mode = assets.Find<GameMode>(gameMode)) {
                rewards.MergeFrom(isWon ? mode->rewards_winning_list()
                                        : mode->rewards_losing_list());
            }
            *reply.mutable_exchange_result() = brokerage.Give(player, rewards);
            // This comes after Give, so it shortens the reply without changing what was given.
            LeaderboardsService::RemoveMilestones(*reply.mutable_exchange_result());
            return reply;
        });
}

}  // namespace localserver
