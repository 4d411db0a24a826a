#pragma once

#include <string>

#include "economy/gamestore/GamestoreManager.h"
#include "heroes/gears/GearWithState.h"

namespace heroes {

namespace GearConstants {

inline constexpr const char* GearXPBrokerType = "gxp";
// The sockets for runes, and the tags of what fits into them.
inline constexpr const char* SocketIdMight = "might";
inline constexpr const char* SocketIdResilience = "resilience";
inline constexpr const char* SocketIdAgility = "agility";
inline constexpr const char* SocketIdTactics = "tactics";
inline constexpr const char* SocketIdCosmetic = "cosmetic";
inline constexpr const char* SocketTagMight = "m";
inline constexpr const char* SocketTagResilience = "r";
inline constexpr const char* SocketTagAgility = "a";
inline constexpr const char* SocketTagTactics = "t";
// Who wears the gear that an entry is about, and in which socket.
inline constexpr const char* BrokerageKeyGearEquipId = "geid";
inline constexpr const char* BrokerageKeyGearSocketId = "gsid";

}  // namespace GearConstants

namespace GearsUtils {

/// At this price the game store buys the gear, which the context of the sale names.
std::string GetGearPriceId(const GearWithState& gear);
economy::GamestoreManager::PriceContext NewGearContext(const std::string& gearId);

/// With it begin the ids of the items that the gear can be fed with.
std::string GetXPItemPrefix(const GearWithState& gear);

}  // namespace GearsUtils

}  // namespace heroes
