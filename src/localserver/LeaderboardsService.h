#pragma once

#include <functional>
#include <string>
#include <vector>

#include "events/assets/leaderboards/client/leaderboards.fwd.h"
#include "events/assets/leaderboards/common/leaderboards.fwd.h"
#include "events/services/leaderboards/game/v1/leaderboards.fwd.h"
#include "localserver/scores.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class BulletinService;
class Player;
class ProfileService;
class Server;

/// Stores the players' statistics and their scores on the leaderboards in the config data.
/// Brokerage entries of the type "score" add values to a player's score. The windows of a
/// leaderboard never end here, so all of them have the same scores. Players who have scored receive
/// the rewards for their rank by mail: at the end of the leaderboard or, if it has none, of the
/// week.
class LeaderboardsService {
public:
    /// Game modes with an end return after this time, and their leaderboards, too. These are whole
    /// weeks, so that they always begin on the same day of the week.
    static constexpr base::Ticks Year = std::chrono::weeks(52);

    explicit LeaderboardsService(Server& server);

    /// Adds 1 to a statistic of the player. Call within a step of the player.
    void Count(Player& player, const std::string& statKey);

    /// Removes the rewards for milestones from the result of a match or mission. The client
    /// presents them separately when it is notified of the milestones, and they could hide the
    /// score that the match itself has given.
    static void RemoveMilestones(zek::services::brokerage::common::ExchangeResult& result);

    /// Returns true if the other player is a friend. The feature that manages friends sets it;
    /// until then, nobody has friends.
    std::function<bool(Player& player, const std::string& otherId)> IsFriend;

private:
    using Leaderboard = events::assets::leaderboards::client::Leaderboard;
    using Score = events::assets::leaderboards::common::Score;
    using GetScoresRequest = events::services::leaderboards::game::v1::GetScoresRequest;
    using GetScoresResponse = events::services::leaderboards::game::v1::GetScoresResponse;

    SavedScores Of(Player& player) const;
    /// Returns the player's scores for modification. Until the first call, they aren't stored with
    /// the player and come from the config data.
    SavedScores& Change(Player& player) const;
    void Add(Player& player, const std::string& id, double value);
    /// Sends the rewards for ranks that are due, to all players. Then removes the scores on
    /// leaderboards that have returned since. Call it before a score changes.
    void PayRanks();
    void SendReward(Player& player, const Leaderboard& leaderboard, int64_t rank,
                    const zek::assets::brokerage::common::BrokerageListAsset& rewards);
    void ReachMilestones(Player& player, const Leaderboard& leaderboard, double before, double now);
    /// Returns the scores of all players, best first.
    std::vector<Score> Rank(const std::string& id, int32_t window) const;
    GetScoresResponse GetScores(Player& player, const GetScoresRequest& request) const;

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    BulletinService& _mails;
    ProfileService& _profiles;
};

}  // namespace localserver
