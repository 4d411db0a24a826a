/*
 * Finds the tuning asset named by the simulation config and throws if the lookup fails, so callers
 * needn't check for null.
 */
#include "simulation/fight/fighters/GameplayTuning.h"

#include "base/Exception.h"
#include "simulation/model/SimulationConfig.h"

namespace simulation {

const GameplayTuning& GameplayTuning::Get(const Frame& f) {
    const auto* tuning =
        f.FindAsset(f.Context().SimulationConfig<SimulationConfig>().GlobalGameplayTuning);
    if (!tuning) throw base::InvalidOperationError("The simulation has no gameplay tuning");
    return *tuning;
}

}  // namespace simulation
