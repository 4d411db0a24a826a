#pragma once

#include "game/flow/LoginGameStateConfig.h"

namespace game {

/// Prepares the game for the player: the language, the connection to the platform, the login and
/// the first downloads.
class GameStateLaunch : public GameState {
public:
    static constexpr const char* StateName = "GameStateLaunch";

    using LaunchConfig = LoginGameStateConfig;

    GameStateLaunch() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
};

}  // namespace game
