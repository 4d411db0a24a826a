/*
 * Formats the seed and the asset ids of a run as lines of text for logs.
 */
#include "simulation/setup/RuntimeConfig.h"

namespace simulation {

std::string RuntimeConfig::Dump() const {
    return "Seed: " + std::to_string(Seed) +
           "\nSimulationConfig.Guid: " + SimulationConfig.ToString() +
           "\nMap.Guid: " + Map.ToString();
}

}  // namespace simulation
