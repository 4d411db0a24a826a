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

/// The same fight over the relay: only what the heroes have themselves counts there, not what the
/// fight or a team adds to them.
std::shared_ptr<const trov::services::fighting::common::v1::FightSetup> ForRelay(
    const trov::services::fighting::common::v1::FightSetup& setup);

/// What a fight starts with, out of the server's words for it; only its arena's scene is missing.
/// `heroes` knows the tags of those who fight. Fails for a team without a fighter on the field, and
/// for a fighter whom the simulation doesn't have or whose stats aren't all there; what else it
/// doesn't know is left out.
std::shared_ptr<simulation::FightData> ToFightData(
    const trov::services::fighting::common::v1::FightSetup& setup,
    simulation::AssetDatabase& assets, const heroes::CharactersManager& heroes);

}  // namespace game::FightSetupUtils
