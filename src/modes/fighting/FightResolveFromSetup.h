#pragma once

#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

namespace modes {

/// The report, still without the fight's id, of a fight that ends before its first frame: all have
/// the health with which they came. Fails for a team without a main hero.
trov::assets::fighting::common::encounters::FightEncounterResolveData FightResolveFromSetup(
    const trov::services::fighting::common::v1::FightSetup& setup);

}  // namespace modes
