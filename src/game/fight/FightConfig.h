#pragma once

#include <optional>

#include "game/fight/Replay.h"
#include "game/fight/SimulationContent.h"
#include "game/flow/LoginGameStateConfig.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

namespace simulation {
class RelayClient;
}

namespace game {

using FightSetupPtr = std::shared_ptr<const trov::services::fighting::common::v1::FightSetup>;

/// The config of the state in which fights take place.
struct GameplayGameStateConfig : LoginGameStateConfig {
    using LoginGameStateConfig::LoginGameStateConfig;

    FightDataPtr Fight;
    FightSetupPtr Setup;  ///< the server's setup; null for local fights
    std::string Scene;    ///< the arena
    /// Connected to the fight's room; null in offline fights.
    std::shared_ptr<simulation::RelayClient> Client;
    std::optional<game::ReplayConfig> ReplayConfig;
    bool IsTraining = false;
    bool HideHud = false;       ///< also hides the HUD of fights without a setup
    bool AdditiveLoad = false;  ///< keeps the open scenes loaded
};
using FightConfigPtr = std::shared_ptr<const GameplayGameStateConfig>;

/// Converts a developer's fight. Returns null for `Online` configs, whose fighters only the server
/// can create.
FightConfigPtr FightConfigFor(const GameplayConfig& config);
/// Converts a fight that the server has set up. Fails if the fight can't be played, for example
/// because the arena is unknown. Only in duels may the environment be the name of a scene instead.
base::Task<FightConfigPtr> FightConfigFor(FightSetupPtr setup, bool isDuel = false);

}  // namespace game
