#pragma once

#include <string>
#include <utility>

#include "base/Observable.h"
#include "base/UtcTime.h"

namespace game {

class GameState;
class GameStateManager;

/// Passed to every step of the game's flow. Each `GameStateManager` has one.
struct GameStateContext {
    explicit GameStateContext(GameStateManager& manager) : StateManager(manager) {}

    GameStateManager& StateManager;
    GameState& CurrentState() const;

    // Shown by the loading screen: the progress from 0 to 1 with the id of its text, and the id of
    // the current step's text.
    const base::BehaviorSubject<std::pair<float, std::string>> LoadingProgressSubject{
        {0.f, "Loading"}};
    const base::BehaviorSubject<std::string> LoadingStepSubject{"Start Load"};

    // Durations of the boot and of two of its steps, for telemetry.
    base::Ticks BootLoadTime{0};
    base::Ticks WaitForBootDependenciesLoadTime{0};
    base::Ticks WaitForUiMaterialResidencyLoadTime{0};
};

}  // namespace game
