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

/// What a fight is entered with.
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
using FightConfigPtr = std::shared_ptr<const GameplayGameStateConfig>;

/// A developer's fight. Null for one whose fighters the server has to make.
FightConfigPtr FightConfigFor(const GameplayConfig& config);
/// The server's fight. Fails where it can't be fought, also for an unknown arena; only duels may
/// name a scene in its place.
base::Task<FightConfigPtr> FightConfigFor(FightSetupPtr setup, bool isDuel = false);

}  // namespace game
