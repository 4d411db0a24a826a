#pragma once

#include <string>

#include "zek/assets/buffs/common/buffs.fwd.h"

namespace localserver {

class MissionsService;
class Player;
class Server;

/// Items that players use between the fights of a mission: heals, revives and boosts. Their
/// brokerage entries name the mission in the extra "mid" and the hero in the extra "cid".
namespace MissionItems {

/// Registers the brokers of these items.
void Register(Server& server, MissionsService& missions);

// Boosts last until the player leaves the mission.
/// Adds the effects of the player's boosts to the buffs of the player's team.
void AddBoosts(Player& player, const std::string& missionID,
               zek::assets::buffs::common::BuffInstancesContainer& buffs);
void EndBoosts(Player& player, const std::string& missionID);

}  // namespace MissionItems
}  // namespace localserver
