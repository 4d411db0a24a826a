#pragma once

#include <mutex>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "trov/services/fighting/game/v1/fighting.pb.h"

namespace localserver {

class AssetsService;
class FightSetups;
class Player;
class Server;

/// Runs fights outside missions, which are defined by the encounters in "server-fighting". Also
/// records what clients report during all fights and upload after them. Thread-safe.
class FightingService {
public:
    using UploadForFightEndRequest = trov::services::fighting::game::v1::UploadForFightEndRequest;
    using TrackFightRequest = trov::services::fighting::game::v1::TrackFightRequest;

    /// The messages of one stream. The first one contains the id of the fight.
    struct Track {
        std::vector<TrackFightRequest> Messages;
        bool IsComplete = false;  ///< the client has sent everything
        size_t Size = 0;          ///< of the messages, in bytes
    };

    explicit FightingService(Server& server);

    // Return only the latest ones.
    std::vector<Track> Tracks() const;
    std::vector<UploadForFightEndRequest> Uploads() const;

private:
    using StartStandaloneFightRequest =
        trov::services::fighting::game::v1::StartStandaloneFightRequest;
    using ResolveStandaloneFightRequest =
        trov::services::fighting::game::v1::ResolveStandaloneFightRequest;
    using ResolveStandaloneFightResponse =
        trov::services::fighting::game::v1::ResolveStandaloneFightResponse;
    using FightSetup = trov::services::fighting::common::v1::FightSetup;

    FightSetup StandaloneSetup(const std::string& encounterID);
    ResolveStandaloneFightResponse Resolve(Player& player,
                                           const ResolveStandaloneFightRequest& request);
    void HandleTracks(Server& server);
    /// Handles the calls of developer tools.
    void HandleDiagnostics(Server& server);

    AssetsService& _assets;
    FightSetups& _setups;
    /// Player id and fight id of the debug fights in progress. They aren't stored with the player,
    /// because a developer may run several programs at once, each with its own server.
    std::set<std::pair<std::string, std::string>> _debugFights;
    mutable std::mutex _lock;
    std::vector<std::shared_ptr<Track>> _tracks;
    std::vector<UploadForFightEndRequest> _uploads;
};

}  // namespace localserver
