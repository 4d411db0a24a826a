#pragma once

#include "game/flow/LoginGameStateConfig.h"
#include "ui/core/messages/FightMessages.h"

namespace game {

/// Logs in and requests a developer's fight from the server, which starts it in the next state.
class GameStateGameplayLogin : public GameState {
public:
    static constexpr const char* StateName = "GameStateGameplayLogin";

    struct GameStateLoginConfig : LoginGameStateConfig {
        using LoginGameStateConfig::LoginGameStateConfig;
        ui::TrovStartDebugFightMessage::DebugFightConfig FightConfig;
    };

    static std::shared_ptr<const GameStateLoginConfig> ConfigFor(const GameConfig& config);

    GameStateGameplayLogin() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
};

}  // namespace game
