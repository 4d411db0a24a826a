#pragma once

#include <string>
#include <utility>

#include "base/Observable.h"
#include "base/UtcTime.h"

namespace game {

class GameState;
class GameStateManager;

/// What every step of the game's flow is given. One per manager.
struct GameStateContext {
    explicit GameStateContext(GameStateManager& manager) : StateManager(manager) {}

    GameStateManager& StateManager;
    GameState& CurrentState() const;

    // What the loading screen shows: how far it is, from 0 to 1, with the id of a text, and the id
    // of the present step's text.
    const base::BehaviorSubject<std::pair<float, std::string>> LoadingProgressSubject{
        {0.f, "Loading"}};
    const base::BehaviorSubject<std::string> LoadingStepSubject{"Start Load"};

    // How long the boot took.
    base::Ticks BootLoadTime{0};
    base::Ticks WaitForBootDependenciesLoadTime{0};
    base::Ticks WaitForUiMaterialResidencyLoadTime{0};
};

}  // namespace game
