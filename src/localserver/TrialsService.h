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

/// Plays trials by the config data, and by the scripts of the same ids in "server-trials",
/// which also say when they open.
///
/// A hero loses a pip in each fight, and heroes who have all of theirs win more points. The trial's
/// mission keeps both, and the health that a fight has left them, until the run is offered. Who has
/// cleared the last tier climbs it again. A fight that the player has left is locked until it is
/// fought by the same heroes, or given up.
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

    /// Tells clients when the trial opens and closes, now and at each later turn.
    void SetWindow(const std::string& trialID);
    /// When the trial has opened last, or there were new runs; none where runs stay.
    std::optional<base::UtcTime> OpenedAt(const TrialScript& script) const;
    void HandleSteps(Server& server);
    /// For developers.
    void HandleDiagnostics(Server& server);
    bool IsOpen(const Trial& trial) const;
    Game Play(Player& player, const std::string& trialID);
    /// The same for whoever begins something: what has opened anew has a new run.
    Game Enter(Player& player, const std::string& trialID);
    /// For what can only be done while the trial is open and no run has ended for good.
    Game PlayOpen(Player& player, const std::string& trialID);
    /// What the state tells of the present tier.
    void Arrange(const Game& game) const;
    int32_t PipsOf(const Game& game, const std::string& heroID) const;
    double EnergyOf(const Game& game, const Ids& heroIDs) const;
    /// Whether the tier's challenge is met, if it has one.
    bool IsChallengeMet(const Game& game) const;
    /// What the fight's report tells of the run's heroes.
    void Keep(const Game& game, const FightResolveTeam& reported);
    /// Each fighter has one pip less, and is remembered for the next fight.
    void Tire(const Game& game, FightMissionData& run) const;
    /// Points as an entry that tells why the run's change.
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
