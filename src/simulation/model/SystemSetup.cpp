/*
 * Builds the two system lists, one for fights and one for the front end. The order of the template
 * arguments becomes the order of the list and thus the order in which systems receive signals.
 */
#include "simulation/model/SystemSetup.h"

#include "simulation/core/FrameworkSystems.h"
#include "simulation/fight/effects/AbilitySystem.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/movement/AnimSystem.h"
#include "simulation/model/SpawnFlagCleanupSystem.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/scripts/variables/VariableSystems.h"

namespace simulation::SystemSetup {

namespace {

// The fold over the comma operator runs from left to right, which keeps the order. An initializer
// list would not work, since it copies its elements and a `unique_ptr` can't be copied.
template <class... Systems>
std::vector<std::unique_ptr<System>> Make() {
    std::vector<std::unique_ptr<System>> systems;
    (systems.push_back(std::make_unique<Systems>()), ...);
    return systems;
}

}  // namespace

// The numbers are places in the complete lists.
// clang-format off

std::vector<std::unique_ptr<System>> CreateGameplaySystems() {
    // A new system goes where its number belongs: number 20 would stand between `AbilitySystem`
    // and `AnimSystem`.
    return Make<
        DebugCommandSystem,  // 1
        EntityPrototypeSystem,  // 2
        PlayerConnectedSystem,  // 3
        TimeSystem,  // 4
        VariablesSystem,  // 5
        EffectsListenerSystem,  // 6
        EffectsSystem,  // 18
        AbilitySystem,  // 19
        AnimSystem,  // 34
        TimelineSystem,  // 54
        VariableCleanupSystem,  // 59
        SpawnFlagCleanupSystem>  // 60
        ();
}

// The numbers refer to a separate list, so `TimelineSystem` is 12 here but 54 above.
std::vector<std::unique_ptr<System>> CreateFESystems() {
    return Make<
        DebugCommandSystem,  // 1
        EntityPrototypeSystem,  // 2
        PlayerConnectedSystem,  // 3
        TimeSystem,  // 4
        VariablesSystem,  // 5
        TimelineSystem,  // 12
        VariableCleanupSystem,  // 14
        SpawnFlagCleanupSystem>  // 15
        ();
}

// clang-format on

}  // namespace simulation::SystemSetup
