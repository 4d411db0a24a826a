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

/// The timing of a session, and how its players are kept in sync.
struct SessionSettings {
    int32_t PlayerCount = 2;
    int32_t UpdateRate = 60;        // ticks per second
    int32_t ChecksumInterval = 60;  // ticks between two comparisons; 0 for none
    int32_t RollbackWindow = 60;    // the maximum number of predicted ticks
    FIELDS(SessionSettings, PlayerCount, UpdateRate, ChecksumInterval, RollbackWindow)
};

class SessionConfig : public AssetObject {
public:
    SessionSettings Settings;
    OBJECT_FIELDS(SessionConfig, AssetObject, Settings)
};

}  // namespace simulation
