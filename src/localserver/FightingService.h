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

/// Fights outside missions, by the encounters in "server-fighting"; what clients tell of all fights
/// while they last, and what they upload after them. Any thread.
class FightingService {
public:
    using UploadForFightEndRequest = trov::services::fighting::game::v1::UploadForFightEndRequest;
    using TrackFightRequest = trov::services::fighting::game::v1::TrackFightRequest;

    /// One stream, which begins with the fight's id.
    struct Track {
        std::vector<TrackFightRequest> Messages;
        bool IsComplete = false;  ///< the client has said that this was all
    };

    explicit FightingService(Server& server);

    // The latest ones.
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
    /// For developers.
    void HandleDiagnostics(Server& server);

    AssetsService& _assets;
    FightSetups& _setups;
    /// Who fights which one. A developer may let several programs fight at once, each with a server
    /// like this.
    std::set<std::pair<std::string, std::string>> _debugFights;
    mutable std::mutex _lock;
    std::vector<std::shared_ptr<Track>> _tracks;
    std::vector<UploadForFightEndRequest> _uploads;
};

}  // namespace localserver
