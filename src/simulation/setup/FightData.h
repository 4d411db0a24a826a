#pragma once

#include <optional>

#include "simulation/setup/RuntimeConfig.h"

namespace simulation {

/// The settings of a fight and the data of its players.
class FightData : public AssetObject {
public:
    std::string FightID;  // the server's identifier; may be empty
    std::string Arena;    // the scene, which names the simulation's map
    int32_t Seed = 0;     // the same seed repeats the same fight; 0 picks one at random
    bool SkipIntros = false;
    FP TimeLimitSeconds;  // 0 for no limit
    std::vector<InitialFPVariable> WorldVariables;
    RuntimePlayer Left, Right;                // online, `Left` is the player of this device
    std::optional<int32_t> ChecksumInterval;  // in ticks; only used online
    OBJECT_FIELDS(FightData, AssetObject, FightID, Arena, Seed, SkipIntros, TimeLimitSeconds,
                  WorldVariables, Left, Right, ChecksumInterval)
};

}  // namespace simulation
