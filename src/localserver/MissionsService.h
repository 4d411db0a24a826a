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

/// Runs missions as defined in the config data, where their ids begin with "mission/", and by the
/// scripts in "server-missions". Players move along edges whose gates are open, and can pass an
/// encounter once they have won it. A mission without exits ends as soon as it starts. While a
/// player is in a mission, an activity with its id is running. Winning encounters gives XP.
class MissionsService {
public:
    using Mission = missions::assets::missions::common::Mission;
    using MissionState = missions::services::missions::game::v1::MissionState;
    using MissionForceAbandonedReason =
        missions::services::missions::game::v1::MissionForceAbandonedReason;
    using EncounterOpResponse = missions::services::missions::game::v1::EncounterOpResponse;
    using FightMissionData = trov::assets::fighting::common::encounters::FightMissionData;

    explicit MissionsService(Server& server);

    // Call the following only within a step of the player.

    /// Makes the mission available to the player, permanently if `until` is none. Does nothing if
    /// it is already available for longer.
    void Activate(Player& player, const std::string& missionID, std::optional<base::UtcTime> until);
    /// Undoes `Activate`.
    void Deactivate(Player& player, const std::string& missionID);
    /// Ends the player's mission without the player's request, for example because it has expired.
    void Abandon(Player& player, const std::string& missionID, MissionForceAbandonedReason reason);
    uint32_t Completions(Player& player, const std::string& missionID);
    uint32_t Abandons(Player& player, const std::string& missionID);

    /// Throws unless the player is in the mission and it is still in progress.
    void CheckIsIn(Player& player, const std::string& missionID);

    // For features that run their own fights in a mission.

    /// Returns the mission's data about its fights, after starting the mission if the player isn't
    /// in it yet.
    FightMissionData FightsOn(Player& player, const std::string& missionID);
    MissionState SetFightsOn(Player& player, const std::string& missionID,
                             const FightMissionData& fights);
    /// Marks the encounter of the node as won, without counting it as a fight of a mission. The
    /// player receives `rewards` together with those of the encounter.
    EncounterOpResponse WinNode(Player& player, const std::string& missionID,
                                const std::string& nodeID,
                                zek::assets::brokerage::common::BrokerageListAsset rewards);

    /// Called when a player has completed or abandoned a mission, within the same step.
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

    /// True from the start of a mission until it is completed or abandoned, even after it was won
    /// or lost.
    static bool IsActive(const MissionState& state);
    std::shared_ptr<const Mission> Find(const std::string& missionID) const;
    SavedMissions& Of(Player& player);
    Game Play(Player& player, const std::string& missionID);
    Game GameOf(Player& player, const std::string& missionID, MissionState& state) const;
    /// Updates the state after the mission's map has changed. Returns false if no way leads from
    /// the player's node to the end of the mission anymore.
    bool AdoptMap(Game game) const;
    /// Returns whether the player can get from the current node to the end of the mission.
    bool CanFinish(const Game& game) const;
    /// Opens the gates and adds the paths that the player gets for winning the encounter.
    static void OpenWays(Game& game, const std::string& encounterID);
    /// Tells the client in advance what the player can pick during the mission.
    static void ShowPicks(Game& game);
    const Encounter& EncounterAt(const Game& game, const std::string& nodeOrEncounterID) const;

    MissionState& Start(Player& player, const std::string& missionID, const Any* data);
    /// Starts the mission with the same team if it has fights. Missions without fights are left for
    /// the player to start.
    void Ambush(Game& game, const std::string& missionID);
    /// Updates the heroes' health in the mission that an ambush has interrupted.
    static void ReturnTeam(Game& ambush, MissionState& interrupted);
    /// Returns false if the move leads into another mission.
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
    /// Objectives to win encounters count only fights, not collected crates, for example.
    void CountForObjectives(const Game& game, const Encounter& encounter, bool isFight);
    void Win(Game& game, const Encounter& encounter, Entries awards, Reply& reply);
    void Complete(Game& game, bool claimRewards,
                  missions::services::missions::game::v1::CompleteMissionResponse& reply);
    static void End(Game& game);
    /// Cleans up after the player has left the mission.
    void Leave(Player& player, const std::string& missionID);
    /// Updates which nodes and edges the player can reach from the current node, and the awards
    /// that are affected by buffs.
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
