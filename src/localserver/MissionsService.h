#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "localserver/Method.h"
#include "localserver/missions.pb.h"
#include "missions/assets/missions/common/mission_map.fwd.h"
#include "missions/services/missions/game/v1/events.fwd.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class ActivitiesService;
class AssetsService;
class BattlepassesService;
class BrokerageService;
class EntitlementsService;
class FightSetups;
class LeaderboardsService;
class LevelRewardsService;
class ObjectivesService;
class Player;
class Server;

/// Plays missions by the definitions in the config data, whose ids begin with "mission/", and by
/// the scripts in "server-missions". The player moves along edges whose gates are open, and past an
/// encounter once it is won. A mission without exits is over as soon as it begins. Who is in a
/// mission has an activity of its id; encounters won give XP.
class MissionsService {
public:
    using Mission = missions::assets::missions::common::Mission;
    using MissionState = missions::services::missions::game::v1::MissionState;
    using MissionForceAbandonedReason =
        missions::services::missions::game::v1::MissionForceAbandonedReason;
    using EncounterOpResponse = missions::services::missions::game::v1::EncounterOpResponse;
    using FightMissionData = trov::assets::fighting::common::encounters::FightMissionData;

    explicit MissionsService(Server& server);

    // Within a step of the player's.

    /// Opens a mission to the player, for ever without an end.
    void Activate(Player& player, const std::string& missionID, std::optional<base::UtcTime> until);
    /// Ends it by the server's own decision.
    void Abandon(Player& player, const std::string& missionID, MissionForceAbandonedReason reason);
    uint32_t Completions(Player& player, const std::string& missionID);
    uint32_t Abandons(Player& player, const std::string& missionID);

    /// Fails unless the player is in the mission, and it goes on.
    void CheckIsIn(Player& player, const std::string& missionID);

    // For features that play their own fights on a mission.

    /// Has the player enter the mission, if that hasn't happened yet, and gives what it tells of
    /// its fights.
    FightMissionData FightsOn(Player& player, const std::string& missionID);
    MissionState SetFightsOn(Player& player, const std::string& missionID,
                             const FightMissionData& fights);
    /// The player has won that node's encounter, and gets its rewards with the others.
    EncounterOpResponse WinNode(Player& player, const std::string& missionID,
                                const std::string& nodeID,
                                zek::assets::brokerage::common::BrokerageListAsset rewards);

    /// Called within the step in which a mission was completed or abandoned.
    std::function<void(Player&, const std::string& missionID)> Ended;

private:
    using Encounter = missions::assets::missions::common::Encounter;
    using EncounterAwards = missions::assets::missions::common::EncounterAwards;
    using Reply = missions::services::missions::game::v1::EncounterOpResponse;
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;
    using Any = zek::assets::proto2any::common::Any;
    /// A mission that the player is in.
    struct Game {
        localserver::Player& Player;
        std::shared_ptr<const missions::assets::missions::common::Mission> Mission;
        std::shared_ptr<const MissionScript> Script;
        MissionState& State;
    };

    void HandleMissions(Server& server);
    void HandleSteps(Server& server);
    template <class Request, class Answer, class Step>
    void HandleStep(Server& server, const UnaryMethod<Request, Answer>& method, Step step);
    void HandleRequirements(Server& server);

    /// Begun and not yet completed, whatever came of it.
    static bool IsActive(const MissionState& state);
    std::shared_ptr<const Mission> Find(const std::string& missionID) const;
    SavedMissions& Of(Player& player);
    Game Play(Player& player, const std::string& missionID);
    const Encounter& EncounterAt(const Game& game, const std::string& nodeOrEncounterID) const;

    MissionState& Start(Player& player, const std::string& missionID, const Any* data);
    /// Has the same team begin a mission of fights; others are left to the player.
    void Ambush(Game& game, const std::string& missionID);
    /// False if the move leads into another mission.
    bool Move(Game& game, const std::string& to, Reply& reply);
    void StartEncounter(Game& game, const Encounter& encounter, const Any& startData, Reply& reply);
    void StartFight(Game& game, const Encounter& encounter, const Any& startData, Reply& reply);
    void Resolve(Game& game,
                 const missions::services::missions::game::v1::ResolveEncounterRequest& request,
                 Reply& reply);
    void ResolveFight(
        Game& game, const Encounter& encounter,
        const missions::services::missions::game::v1::ResolveEncounterRequest& request,
        Reply& reply);
    void Win(Game& game, const Encounter& encounter, Entries awards, Reply& reply);
    void Complete(Game& game, bool claimRewards,
                  missions::services::missions::game::v1::CompleteMissionResponse& reply);
    void End(Game& game);
    /// The player is no longer in the mission.
    void Leave(Player& player, const std::string& missionID);
    /// What the player can reach from where he is.
    void Survey(Game& game) const;

    missions::services::missions::game::v1::MissionRequirementsEvaluationResponse Evaluate(
        Player& player, const std::string& missionID);
    missions::services::missions::game::v1::MissionRequirementEvaluationResult Evaluate(
        Player& player, const std::string& missionID,
        const zek::assets::providers::common::ProviderData& requirement);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    ObjectivesService& _objectives;
    ActivitiesService& _activities;
    EntitlementsService& _entitlements;
    LeaderboardsService& _leaderboards;
    LevelRewardsService& _levels;
    BattlepassesService& _seasons;
    FightSetups& _fights;
};

}  // namespace localserver
