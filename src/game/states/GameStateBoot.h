#pragma once

#include "game/config/GameConfig.h"
#include "game/flow/GameState.h"

namespace game {

/// The first frames: brings what every later screen needs and goes on to the state that the game's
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

    /// A developer's fight runs in one of two states, by its type.
    static std::string GetModifiedFirstGameState(const GameConfig& config);
    /// How to log in, for all but fights. Null for a fight whose fighters the server has to make.
    static GameStateConfigPtr BuildStateConfigFromGameConfig(const GameConfig& config,
                                                             const std::string& stateName);
};

}  // namespace game
