#pragma once

#include "game/flow/LoginGameStateConfig.h"

namespace game {

/// The way of a player into the game: the language, the platform, the login.
class GameStateLaunch : public GameState {
public:
    static constexpr const char* StateName = "GameStateLaunch";

    using LaunchConfig = LoginGameStateConfig;

    GameStateLaunch() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
};

}  // namespace game
