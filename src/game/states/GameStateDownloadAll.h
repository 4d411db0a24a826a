#pragma once

#include "game/flow/LoginGameStateConfig.h"

namespace game {

/// Downloads all content and then switches to home.
class GameStateDownloadAll : public GameState {
public:
    static constexpr const char* StateName = "GameStateDownloadAll";

    using DownloadAllConfig = LoginGameStateConfig;

    GameStateDownloadAll() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
};

}  // namespace game
