#pragma once

#include "game/states/LoginGameStateConfig.h"

namespace game {

/// The home screen with its stage, on which a director puts heroes.
class GameStateHome : public GameState {
public:
    static constexpr const char* StateName = "GameStateHome";

    using HomeConfig = LoginGameStateConfig;

    GameStateHome();
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
    BehaviourNodePtr BuildExitTree(GameStateContext& context) override;
};

}  // namespace game
