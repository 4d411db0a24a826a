/*
 * Fetches a player's statistics with one server request per call and turns the reply into a map by
 * key, keeping nothing between calls.
 */
#include "pursuits/leaderboards/GameStatsManager.h"

#include "events/services/gamestats/game/v1/gamestats.pb.h"
#include "platform/core/Root.h"

namespace pursuits {

using namespace events::services::gamestats::game::v1;

GameStatsManager::GameStatsManager(platform::Root& root)
    : Manager(root, "gamestats"), _client{root.CallInvoker()} {}

base::Task<std::map<std::string, double>> GameStatsManager::GetStatsForPlayer(
    std::string playerId, std::vector<std::string> statKeys) {
    GetScoresRequest request;
    request.set_entity_id(std::move(playerId));
    for (std::string& key : statKeys) request.add_stat_keys(std::move(key));
    const GetScoresResponse response = co_await _client.GetScores(std::move(request));
    std::map<std::string, double> stats;
    // Keys missing from the reply get no entry, not a 0. If a key came twice, the later value
    // would win.
    for (const GameStat& stat : response.scores()) stats[stat.stat_key()] = stat.value();
    co_return stats;
}

}  // namespace pursuits
