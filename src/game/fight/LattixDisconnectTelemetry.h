#pragma once

#include <string>

#include "base/Fields.h"

namespace game {

/// The layer that lost the connection of an online fight.
enum class LattixDisconnectSource { Realtime, Shutdown, StartFailed, PluginDisconnect };
ENUM_NAMES(LattixDisconnectSource, Realtime, Shutdown, StartFailed, PluginDisconnect)

/// The progress of the match at that time.
enum class LattixDisconnectMatchPhase { Unspecified, PreFight, MidFight, PostFight };
ENUM_NAMES(LattixDisconnectMatchPhase, Unspecified, PreFight, MidFight, PostFight)

struct LattixDisconnect {
    LattixDisconnectSource Source{};
    std::string FightId, RoomId, Region;
    LattixDisconnectMatchPhase MatchPhase{};
    std::string Reason;  ///< as given by the source
    bool OpponentLeft = false;
    bool IsHost = false;
    std::string SystemConnectionSummary;
};

namespace LattixDisconnectTelemetry {

/// Does nothing if no platform is connected.
void SendEvent(const LattixDisconnect& disconnect);

}  // namespace LattixDisconnectTelemetry
}  // namespace game
