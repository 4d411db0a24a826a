#pragma once

#include <functional>
#include <string>
#include <vector>

#include "events/assets/leaderboards/client/leaderboards.fwd.h"
#include "events/assets/leaderboards/common/leaderboards.fwd.h"
#include "events/services/leaderboards/game/v1/leaderboards.fwd.h"
#include "localserver/scores.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class ProfileService;
class Server;

/// What the players have reached: their statistics, and their ranks on the leaderboards of the
/// config data. Entries of the type "score" add values to a player's score. No window of a
/// leaderboard ever ends, so all have the same scores.
class LeaderboardsService {
public:
    explicit LeaderboardsService(Server& server);

    /// Within a step of the player's: one more in a statistic.
    void Count(Player& player, const std::string& statKey);

    /// Whether the other one is the player's friend. Nobody is until a feature knows.
    std::function<bool(Player& player, const std::string& otherId)> IsFriend;

private:
    using Leaderboard = events::assets::leaderboards::client::Leaderboard;
    using Score = events::assets::leaderboards::common::Score;
    using GetScoresRequest = events::services::leaderboards::game::v1::GetScoresRequest;
    using GetScoresResponse = events::services::leaderboards::game::v1::GetScoresResponse;

    SavedScores Of(Player& player) const;
    /// The player's scores, to be changed; only then they are kept.
    SavedScores& Change(Player& player) const;
    void Add(Player& player, const std::string& id, double value);
    void ReachMilestones(Player& player, const Leaderboard& leaderboard, double before, double now);
    /// Everybody's, the best first.
    std::vector<Score> Rank(const std::string& id, int32_t window) const;
    GetScoresResponse GetScores(Player& player, const GetScoresRequest& request) const;

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    ProfileService& _profiles;
};

}  // namespace localserver
