#pragma once

#include "game/flow/LoginGameStateConfig.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

/// Enables scripts in the menus. If their content can't be loaded, the game continues without them.
class Behaviour_InitFrontEndScriptingManager : public TrovAsyncBehaviour {
public:
    Behaviour_InitFrontEndScriptingManager()
        : TrovAsyncBehaviour("Behaviour_InitFrontEndScriptingManager") {}

protected:
    base::AnyTask DoTask(GameStateContext& context) override;
};

/// Prepares the player's tutorials. Continues after `Timeout` if the server doesn't respond, and at
/// once if the player has been logged out.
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
