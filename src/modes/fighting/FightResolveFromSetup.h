#pragma once

#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

namespace modes {

/// Returns the report of a fight that ends before its first frame, so that all heroes still have
/// their starting health. The fight's ID isn't set. Fails if a team has no main hero.
trov::assets::fighting::common::encounters::FightEncounterResolveData FightResolveFromSetup(
    const trov::services::fighting::common::v1::FightSetup& setup);

}  // namespace modes
