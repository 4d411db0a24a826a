#pragma once

#include "simulation/core/Assets.h"
#include "simulation/core/Input.h"
#include "simulation/core/RngSession.h"
#include "simulation/core/Types.h"

namespace simulation {

class Map;

/// The values of the frame that belong to no entity.
struct Globals {
    AssetRef<simulation::Map> Map;
    FP DeltaTime;  // in seconds
    simulation::RngSession RngSession;
    int32_t Number = 0;    // of the tick
    BitSet<1024> Systems;  // the enabled ones
    int32_t PlayerConnectedCount = 0;
    FixedArray<Input, PLAYER_COUNT> input;
    BitSet2 PlayerLastConnectionState;
    int32_t PauseStatusEffectsCount = 0;
    BitSet32 PlayersReady;
    FP DesyncTestVar;  // a developer's tool writes it, to make peers disagree
    FP TimeModifier;
    FIELDS(Globals, Map, DeltaTime, RngSession, Number, Systems, PlayerConnectedCount, input,
           PlayerLastConnectionState, PauseStatusEffectsCount, PlayersReady, DesyncTestVar,
           TimeModifier)
};

}  // namespace simulation
