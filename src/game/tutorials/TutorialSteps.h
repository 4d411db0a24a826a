#pragma once

#include "game/flow/LoginGameStateConfig.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

/// From now on scripts can be played in the menus. Without their content the game goes on.
class Behaviour_InitFrontEndScriptingManager : public TrovAsyncBehaviour {
public:
    Behaviour_InitFrontEndScriptingManager()
        : TrovAsyncBehaviour("Behaviour_InitFrontEndScriptingManager") {}

protected:
    base::AnyTask DoTask(GameStateContext& context) override;
};

/// Prepares the player's tutorials. A server that doesn't answer isn't waited for long.
class Behaviour_InitGameTutorialsManager : public TrovTimedBehaviour {
public:
    static constexpr base::Ticks Timeout = std::chrono::seconds(10);
    explicit Behaviour_InitGameTutorialsManager(GameStateTutorialConfig config)
        : TrovTimedBehaviour("Behaviour_InitGameTutorialsManager"), _config(std::move(config)) {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    const GameStateTutorialConfig _config;
};

}  // namespace game
