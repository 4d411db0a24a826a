#pragma once

#include <string>

#include "zek/assets/buffs/common/buffs.fwd.h"

namespace localserver {

class AssetsService;
class MissionsService;
class Player;
class Server;

/// What players use between a mission's fights: heals, revives and boosts. Their brokerage entries
/// tell the mission by "mid", and the hero by "cid".
namespace MissionItems {

/// Has the server exchange them.
void Register(Server& server, MissionsService& missions);

// Boosts hold until the player leaves the mission.
/// Adds what they do for the player's team.
void AddBoosts(Player& player, const std::string& missionID, AssetsService& assets,
               zek::assets::buffs::common::BuffInstancesContainer& buffs);
void EndBoosts(Player& player, const std::string& missionID);

}  // namespace MissionItems
}  // namespace localserver
