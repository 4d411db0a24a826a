/*
 * Turns a player's choice of defenders, and the switching on and off of a PvP mission, into
 * requests to the server. Each method fills one request message and awaits one call of _pvpClient,
 * and nothing is cached in the manager, so a failed call leaves no local state to undo. Strings
 * are taken by value and moved into the request.
 */
#include "modes/fighting/FightingManager.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/game/v1/pvp.pb.h"

/// The heroes who defend a player's mission against other players. They are stored on the server.
namespace modes {

using namespace trov::services::fighting::game::v1;

base::Task<> FightingManager::SaveDefendersForPvpMission(
    std::string missionID, std::vector<PvpFightEncounterDefenders> defenders) {
    // Without this check an empty list would produce the very request that
    // ClearAllDefendersForPvpMission sends, and would wipe the stored defenders by accident.
    if (defenders.empty()) {
        throw base::InvalidOperationError(
            "SaveDefendersForPvpMission must supply one or more PvpFightEncounterDefenders.");
    }
    SaveDefendersForPvpMissionRequest request;
    request.set_mission_i_d(std::move(missionID));
    for (PvpFightEncounterDefenders& one : defenders) {
        auto& message = *request.mutable_defenders()->add_defenders();
        message.set_fight_encounter_i_d(std::move(one.EncounterID));
        // An empty ID leaves its field unset, so an encounter with only one of the two heroes
        // chosen is still sent.
        if (!one.MainDefenderID.empty()) {
            message.set_main_character_i_d(std::move(one.MainDefenderID));
        }
        if (!one.BenchDefenderID.empty()) {
            message.set_bench_character_i_d(std::move(one.BenchDefenderID));
        }
    }
    co_await _pvpClient.SaveDefendersForPvpMission(std::move(request));
}

// Clears by saving: the request names the mission but carries no defenders.
base::Task<> FightingManager::ClearAllDefendersForPvpMission(std::string missionID) {
    SaveDefendersForPvpMissionRequest request;
    request.set_mission_i_d(std::move(missionID));
    co_await _pvpClient.SaveDefendersForPvpMission(std::move(request));
}

base::Task<FightingManager::DefendersResponse>
FightingManager::GetMyConfiguredDefendersForPvpMission(std::string missionID) {
    const auto& player = Root().MustGetManagerOfType<platform::ILocalEntityProvider>();
    // The player's own defenders are read through the same call as an opponent's, with the local
    // entity as the owner.
    return GetOpponentConfiguredDefendersForPvpMission(std::move(missionID),
                                                       player.LocalEntityID());
}

base::Task<FightingManager::DefendersResponse>
FightingManager::GetOpponentConfiguredDefendersForPvpMission(std::string missionID,
                                                             std::string entityID) {
    GetPvpMissionDefendersRequest request;
    request.set_mission_i_d(std::move(missionID));
    request.set_entity_i_d(std::move(entityID));
    co_return co_await _pvpClient.GetPvpMissionDefenders(std::move(request));
}

base::Task<> FightingManager::ActivatePvpMission(std::string missionID) {
    ActivatePvpMissionRequest request;
    request.set_mission_i_d(std::move(missionID));
    co_await _pvpClient.ActivatePvpMission(std::move(request));
}

base::Task<> FightingManager::DeactivatePvpMission(std::string missionID) {
    DeactivatePvpMissionRequest request;
    request.set_mission_i_d(std::move(missionID));
    co_await _pvpClient.DeactivatePvpMission(std::move(request));
}

}  // namespace modes
