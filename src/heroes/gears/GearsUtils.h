#pragma once

#include <string>

#include "economy/gamestore/GamestoreManager.h"
#include "heroes/gears/GearWithState.h"

namespace heroes {

namespace GearConstants {

inline constexpr const char* GearXPBrokerType = "gxp";
// The ids of the sockets, and the tags of the runes that fit into them.
inline constexpr const char* SocketIdMight = "might";
inline constexpr const char* SocketIdResilience = "resilience";
inline constexpr const char* SocketIdAgility = "agility";
inline constexpr const char* SocketIdTactics = "tactics";
inline constexpr const char* SocketIdCosmetic = "cosmetic";
inline constexpr const char* SocketTagMight = "m";
inline constexpr const char* SocketTagResilience = "r";
inline constexpr const char* SocketTagAgility = "a";
inline constexpr const char* SocketTagTactics = "t";
// The keys under which a brokerage entry names the wearer and the socket of a gear.
inline constexpr const char* BrokerageKeyGearEquipId = "geid";
inline constexpr const char* BrokerageKeyGearSocketId = "gsid";

}  // namespace GearConstants

namespace GearsUtils {

/// Returns the id of the price at which the game store buys the gear. The sale must name the gear
/// in its context, which `NewGearContext` creates.
std::string GetGearPriceId(const GearWithState& gear);
economy::GamestoreManager::PriceContext NewGearContext(const std::string& gearId);

/// Returns the prefix of the ids of all items that the gear can be fed with.
std::string GetXPItemPrefix(const GearWithState& gear);

}  // namespace GearsUtils

}  // namespace heroes
