#pragma once

#include "simulation/core/Assets.h"
#include "simulation/core/Input.h"
#include "simulation/core/RngSession.h"
#include "simulation/core/Types.h"

namespace simulation {

class Map;

/// The values of a frame that don't belong to an entity.
struct Globals {
    AssetRef<simulation::Map> Map;
    FP DeltaTime;  // in seconds
    simulation::RngSession RngSession;
    int32_t Number = 0;    // the number of the tick
    BitSet<1024> Systems;  // the enabled systems
    int32_t PlayerConnectedCount = 0;
    FixedArray<Input, PLAYER_COUNT> input;
    BitSet2 PlayerLastConnectionState;
    int32_t PauseStatusEffectsCount = 0;
    BitSet32 PlayersReady;
    FP DesyncTestVar;  // set by a debugging tool to make the peers' states differ
    FP TimeModifier;
    FIELDS(Globals, Map, DeltaTime, RngSession, Number, Systems, PlayerConnectedCount, input,
           PlayerLastConnectionState, PauseStatusEffectsCount, PlayersReady, DesyncTestVar,
           TimeModifier)
};

}  // namespace simulation
