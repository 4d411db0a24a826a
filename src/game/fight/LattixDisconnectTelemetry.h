#pragma once

#include <string>

#include "base/Fields.h"

namespace game {

/// Which layer lost the connection of an online fight.
enum class LattixDisconnectSource { Realtime, Shutdown, StartFailed, PluginDisconnect };
ENUM_NAMES(LattixDisconnectSource, Realtime, Shutdown, StartFailed, PluginDisconnect)

/// How far the match had got.
enum class LattixDisconnectMatchPhase { Unspecified, PreFight, MidFight, PostFight };
ENUM_NAMES(LattixDisconnectMatchPhase, Unspecified, PreFight, MidFight, PostFight)

struct LattixDisconnect {
    LattixDisconnectSource Source{};
    std::string FightId, RoomId, Region;
    LattixDisconnectMatchPhase MatchPhase{};
    std::string Reason;  ///< in the words of the source
    bool OpponentLeft = false;
    bool IsHost = false;
    std::string SystemConnectionSummary;
};

namespace LattixDisconnectTelemetry {

/// Does nothing without a platform.
void SendEvent(const LattixDisconnect& disconnect);

}  // namespace LattixDisconnectTelemetry
}  // namespace game
