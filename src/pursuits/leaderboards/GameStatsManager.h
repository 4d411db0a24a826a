#pragma once

#include <map>
#include <string>
#include <vector>

#include "events/services/gamestats/game/v1/gamestats.client.h"
#include "platform/core/Manager.h"

namespace pursuits {

/// Statistics about what players have done so far.
class GameStatsManager : public platform::Manager {
public:
    static constexpr const char* GameStatFightsPlayedKey = "fights-played";
    static constexpr const char* GameStatFightsWonKey = "fights-won";

    explicit GameStatsManager(platform::Root& root);

    /// Returns the player's statistics. Keys that the server doesn't know are left out.
    base::Task<std::map<std::string, double>> GetStatsForPlayer(std::string playerId,
                                                                std::vector<std::string> statKeys);

private:
    const events::services::gamestats::game::v1::GameStatServiceClient _client;
};

}  // namespace pursuits
