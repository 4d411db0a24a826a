#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "localserver/trials.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"

namespace trov::assets::trials::client {
class TierInfo;
class Trial;
}  // namespace trov::assets::trials::client

namespace localserver {

class AssetsService;
class BrokerageService;
class FightSetups;
class LeaderboardsService;
class MissionsService;
class Player;
class Server;
class World;

/// Runs trials as defined in the config data and by the scripts with the same ids in
/// "server-trials", which also define when the trials open.
///
/// A hero loses one pip in each fight, and heroes with more pips win more points. The trial's
/// mission stores the heroes' pips and remaining health until the run is cashed out. After the last
/// tier, the player repeats it. A fight that the player has left is locked until the same heroes
/// fight it or the player abandons it.
class TrialsService {
public:
    explicit TrialsService(Server& server);

private:
    using Trial = trov::assets::trials::client::Trial;
    using TierInfo = trov::assets::trials::client::TierInfo;
    using TrialState = trov::services::trials::game::v1::TrialState;
    using FightResult = trov::services::trials::game::v1::FightResult;
    using EncounterOpResponse = missions::services::missions::game::v1::EncounterOpResponse;
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;
    using Ids = google::protobuf::RepeatedPtrField<std::string>;
    using FightMissionData = trov::assets::fighting::common::encounters::FightMissionData;
    using FightResolveTeam = trov::assets::fighting::common::encounters::FightResolveTeam;
    struct Game {
        localserver::Player& Player;
        std::shared_ptr<const localserver::TrialsService::Trial> Trial;
        std::shared_ptr<const TrialScript> Script;
        TrialRun& Run;
        TrialState& State;

        const TierInfo& Tier() const;
        const TrialScript::Tier& TierScript() const;
    };

    /// Tells clients when the trial opens and closes, now and each time it opens again.
    void SetWindow(const std::string& trialID);
    /// Returns when the trial last opened, or none if it is always open.
    std::optional<base::UtcTime> OpenedAt(const TrialScript& script) const;
    void HandleSteps(Server& server);
    /// Handles the calls of developer tools.
    void HandleDiagnostics(Server& server);
    bool IsOpen(const Trial& trial) const;
    Game Play(Player& player, const std::string& trialID);
    /// Like `Play`, but for calls that begin something: if the trial has opened again, the player
    /// gets new runs. A run in progress continues, so that its points aren't lost.
    Game Enter(Player& player, const std::string& trialID);
    /// Like `Enter`, but throws if the trial is closed or the player has no run left.
    Game PlayOpen(Player& player, const std::string& trialID);
    /// Updates the parts of the state that describe the current tier.
    void Arrange(const Game& game) const;
    int32_t PipsOf(const Game& game, const std::string& heroID) const;
    double EnergyOf(const Game& game, const Ids& heroIDs) const;
    /// True if the tier has a challenge and the player has met it.
    bool IsChallengeMet(const Game& game) const;
    /// Stores what a fight's report contains about the run's heroes.
    void Keep(const Game& game, const FightResolveTeam& reported);
    /// Takes one pip from each fighter, and marks them as the fighters of the previous fight.
    void Tire(const Game& game, FightMissionData& run) const;
    /// Returns an entry for points, with extras that tell clients where they come from.
    static Entries Points(const Game& game, const char* source, int64_t points);

    trov::services::trials::game::v1::PreviewPointsResponse Preview(const Game& game,
                                                                    const Ids& heroIDs) const;
    trov::services::trials::game::v1::StartFightResponse Start(Game& game, const Ids& heroIDs);
    void End(Game& game, bool isWon, FightResult& result, EncounterOpResponse& encounter);
    void Cashout(Game& game, trov::services::trials::game::v1::CashoutResponse& reply);
    void Recover(Game& game, trov::services::trials::game::v1::RecoverResponse& reply);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    LeaderboardsService& _leaderboards;
    MissionsService& _missions;
    FightSetups& _fights;
    const World& _world;
};

}  // namespace localserver
