#pragma once

#include <optional>

#include "simulation/setup/RuntimeConfig.h"

namespace simulation {

/// All that a fight is started with.
class FightData : public AssetObject {
public:
    std::string FightID;  // by which the server knows it; may be empty
    std::string Arena;    // the scene, which names the simulation's map
    int32_t Seed = 0;     // of the same fight each time; 0 for another one
    bool SkipIntros = false;
    FP TimeLimitSeconds;  // 0 for no limit
    std::vector<InitialFPVariable> WorldVariables;
    RuntimePlayer Left, Right;                // online, the left one is this device's
    std::optional<int32_t> ChecksumInterval;  // online; in ticks
    OBJECT_FIELDS(FightData, AssetObject, FightID, Arena, Seed, SkipIntros, TimeLimitSeconds,
                  WorldVariables, Left, Right, ChecksumInterval)
};

}  // namespace simulation
