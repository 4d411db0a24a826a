#pragma once

#include <memory>

#include "trov/services/fighting/common/v1/fighting.fwd.h"

namespace heroes {
class CharactersManager;
}
namespace simulation {
class AssetDatabase;
class FightData;
}  // namespace simulation

namespace game::FightSetupUtils {

/// Returns the setup for an online fight. Only the heroes' own buffs and variables count there, so
/// those of the fight and the teams are removed.
std::shared_ptr<const trov::services::fighting::common::v1::FightSetup> ForRelay(
    const trov::services::fighting::common::v1::FightSetup& setup);

/// Converts the server's setup into the simulation's start data, without the arena. `heroes`
/// provides the fighters' tags. Throws if a team has no main fighter, or if a fighter is unknown to
/// the simulation or lacks stats. Other unknown data is ignored.
std::shared_ptr<simulation::FightData> ToFightData(
    const trov::services::fighting::common::v1::FightSetup& setup,
    simulation::AssetDatabase& assets, const heroes::CharactersManager& heroes);

}  // namespace game::FightSetupUtils
