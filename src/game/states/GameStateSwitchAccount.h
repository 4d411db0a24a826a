#pragma once

#include "game/flow/LoginGameStateConfig.h"

namespace game {

/// Logs in again after the player has signed out, and switches to home.
class GameStateSwitchAccount : public GameState {
public:
    static constexpr const char* StateName = "GameStateSwitchAccount";

    using GameStateSwitchAccountConfig = LoginGameStateConfig;

    GameStateSwitchAccount() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
};

}  // namespace game
