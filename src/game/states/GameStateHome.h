#pragma once

#include "game/flow/LoginGameStateConfig.h"
#include "game/flow/StateNames.h"
#include "screens/missions/map/GridMap.h"

namespace game {

/// The home screen, with a stage on which a `FrontEndDirector` shows heroes.
class GameStateHome : public GameState {
public:
    static constexpr const char* StateName = StateNames::Home;

    using HomeConfig = LoginGameStateConfig;

    GameStateHome();
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
    BehaviourNodePtr BuildExitTree(GameStateContext& context) override;

private:
    std::optional<ui::GridMapCache> _mapCache;
};

}  // namespace game
