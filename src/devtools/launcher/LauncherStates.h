#pragma once

#include "game/flow/LoginGameStateConfig.h"

namespace devtools {

/// The launcher, before a login. Fights that begin from here lead back here.
class GameStateSelector : public game::GameState {
public:
    static constexpr const char* StateName = "GameStateSelector";

    GameStateSelector() : GameState(StateName) {}
    game::BehaviourNodePtr BuildEnterTree(game::GameStateContext& context) override;
};

/// Logs in for the launcher, each time anew. If that fails, the developer reads why and is in the
/// launcher all the same.
class GameStateSelectorLogin : public game::GameState {
public:
    static constexpr const char* StateName = "GameStateSelectorLogin";

    struct SelectorLoginConfig : game::LoginGameStateConfig {
        using LoginGameStateConfig::LoginGameStateConfig;
        /// Who leads on at once leaves it open.
        bool ClosesLoadingScreen = true;
    };

    GameStateSelectorLogin() : GameState(StateName) {}
    game::BehaviourNodePtr BuildEnterTree(game::GameStateContext& context) override;
};

/// Leaves nothing of an earlier login: the next one may be that of another player.
base::Task<> EndClient();

/// Once the game has its services.
void AddLauncherStates();

}  // namespace devtools
