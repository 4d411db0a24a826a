#pragma once

#include "game/flow/LoginGameStateConfig.h"

namespace devtools {

/// The launcher before a login. Fights that start here return here.
class GameStateSelector : public game::GameState {
public:
    static constexpr const char* StateName = "GameStateSelector";

    GameStateSelector() : GameState(StateName) {}
    game::BehaviourNodePtr BuildEnterTree(game::GameStateContext& context) override;
};

/// Logs in from the launcher, always with a new client. If that fails, shows the reason and stays
/// in the launcher.
class GameStateSelectorLogin : public game::GameState {
public:
    static constexpr const char* StateName = "GameStateSelectorLogin";

    struct SelectorLoginConfig : game::LoginGameStateConfig {
        using LoginGameStateConfig::LoginGameStateConfig;
        /// False leaves the loading screen open, for callers that enter the next state at once.
        bool ClosesLoadingScreen = true;
    };

    GameStateSelectorLogin() : GameState(StateName) {}
    game::BehaviourNodePtr BuildEnterTree(game::GameStateContext& context) override;
};

/// Logs out and destroys the client, since the next login may be that of another player.
base::Task<> EndClient();

/// Registers the launcher's states. Call it after the game's services have been created.
void AddLauncherStates();

}  // namespace devtools
