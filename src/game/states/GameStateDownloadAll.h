#pragma once

#include "game/flow/LoginGameStateConfig.h"

namespace game {

/// Gets all content there is, and then goes home.
class GameStateDownloadAll : public GameState {
public:
    static constexpr const char* StateName = "GameStateDownloadAll";

    using DownloadAllConfig = LoginGameStateConfig;

    GameStateDownloadAll() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
};

}  // namespace game
