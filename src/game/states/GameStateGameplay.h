#pragma once

#include "game/fight/FightConfig.h"
#include "game/flow/StateNames.h"

namespace game {

/// A fight, from loading it until it is left.
class GameStateGameplay : public GameState {
public:
    static constexpr const char* StateName = StateNames::Gameplay;

    using GameplayGameStateConfig = game::GameplayGameStateConfig;

    GameStateGameplay() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
    BehaviourNodePtr BuildExitTree(GameStateContext& context) override;
    void OnStateExited() override;
};

}  // namespace game
