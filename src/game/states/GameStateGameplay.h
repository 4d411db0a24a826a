#pragma once

#include <optional>

#include "game/states/LoginGameStateConfig.h"
#include "game/steps/fight/ReplaySteps.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

namespace simulation {
class RelayClient;
}

namespace game {

/// A fight, from its loading until it is left.
class GameStateGameplay : public GameState {
public:
    static constexpr const char* StateName = "GameStateGameplay";

    using FightSetupPtr = std::shared_ptr<const trov::services::fighting::common::v1::FightSetup>;

    struct GameplayGameStateConfig : LoginGameStateConfig {
        using LoginGameStateConfig::LoginGameStateConfig;

        FightDataPtr Fight;
        FightSetupPtr Setup;                              ///< the server's; null for others
        std::string Scene;                                ///< the arena
        std::shared_ptr<simulation::RelayClient> Client;  ///< in a room; null without an opponent
        std::optional<game::ReplayConfig> ReplayConfig;
        bool IsTraining = false;
        bool AdditiveLoad = false;  ///< leaves the open scenes open
    };

    /// A developer's fight. Null for one whose fighters the server has to make.
    static std::shared_ptr<const GameplayGameStateConfig> ConfigFor(const GameplayConfig& config);
    /// The server's fight. Fails where it can't be fought, also for an unknown arena; only duels
    /// may name a scene in its place.
    static base::Task<std::shared_ptr<const GameplayGameStateConfig>> ConfigFor(
        FightSetupPtr setup, bool isDuel = false);

    GameStateGameplay() : GameState(StateName) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext& context) override;
    BehaviourNodePtr BuildExitTree(GameStateContext& context) override;
    void OnStateExited() override;
};

}  // namespace game
