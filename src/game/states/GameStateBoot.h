#pragma once

#include "game/config/GameConfig.h"
#include "game/flow/GameState.h"

namespace game {

/// The first state of the game. Loads what all screens need, and continues with the state that the
/// config names.
class GameStateBoot : public GameState {
public:
    static constexpr const char* StateName = "GameStateBoot";

    struct BootConfig : IGameStateConfig {
        explicit BootConfig(std::shared_ptr<const GameConfig> config) : Config(std::move(config)) {}
        const std::shared_ptr<const GameConfig> Config;
    };

    GameStateBoot() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;

    /// Returns the name of the next state. Fights of developers take place in one of two states,
    /// depending on their type.
    static std::string GetModifiedFirstGameState(const GameConfig& config);
    /// Returns the config of the next state: that of the fight, or else the login settings. Null
    /// for a fight whose fighters only the server can create.
    static GameStateConfigPtr BuildStateConfigFromGameConfig(const GameConfig& config,
                                                             const std::string& stateName);
};

}  // namespace game
