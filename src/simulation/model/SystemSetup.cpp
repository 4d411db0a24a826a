#include "simulation/model/SystemSetup.h"

#include "simulation/core/FrameworkSystems.h"
#include "simulation/fight/movement/AnimSystem.h"
#include "simulation/model/SpawnFlagCleanupSystem.h"
#include "simulation/scripts/variables/VariableSystems.h"

namespace simulation::SystemSetup {

namespace {

template <class... Systems>
std::vector<std::unique_ptr<System>> Make() {
    std::vector<std::unique_ptr<System>> systems;
    (systems.push_back(std::make_unique<Systems>()), ...);
    return systems;
}

}  // namespace

// The numbers are places in the complete lists.

std::vector<std::unique_ptr<System>> CreateGameplaySystems() {
    return Make<                 //
        DebugCommandSystem,      // 1
        EntityPrototypeSystem,   // 2
        PlayerConnectedSystem,   // 3
        TimeSystem,              // 4
        VariablesSystem,         // 5
        AnimSystem,              // 34
        VariableCleanupSystem,   // 59
        SpawnFlagCleanupSystem>  // 60
        ();
}

std::vector<std::unique_ptr<System>> CreateFESystems() {
    return Make<                 //
        DebugCommandSystem,      // 1
        EntityPrototypeSystem,   // 2
        PlayerConnectedSystem,   // 3
        TimeSystem,              // 4
        VariablesSystem,         // 5
        VariableCleanupSystem,   // 14
        SpawnFlagCleanupSystem>  // 15
        ();
}

}  // namespace simulation::SystemSetup
