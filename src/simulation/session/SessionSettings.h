#pragma once

#include <cstdint>

#include "simulation/core/Assets.h"

namespace simulation {

enum class SessionMode : int32_t { Local, Multiplayer, Replay, Spectating };
ENUM_NAMES(SessionMode, Local, Multiplayer, Replay, Spectating)

enum class ShutdownCause : int32_t {
    Ok,
    StartFailed,
    SessionError,
    NetworkError,
    SimulationStopped,
};
ENUM_NAMES(ShutdownCause, Ok, StartFailed, SessionError, NetworkError, SimulationStopped)

/// How time passes in a session, and how peers keep together.
struct SessionSettings {
    int32_t PlayerCount = 2;
    int32_t UpdateRate = 60;        // ticks a second
    int32_t ChecksumInterval = 60;  // ticks from one comparison to the next; 0 for none
    int32_t RollbackWindow = 60;    // how many ticks may be predicted
    FIELDS(SessionSettings, PlayerCount, UpdateRate, ChecksumInterval, RollbackWindow)
};

class SessionConfig : public AssetObject {
public:
    SessionSettings Settings;
    OBJECT_FIELDS(SessionConfig, AssetObject, Settings)
};

}  // namespace simulation
