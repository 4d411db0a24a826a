#pragma once

#include "missions/assets/missions/common/mission_map.fwd.h"
#include "missions/services/missions/game/v1/mission.fwd.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

/// The buffs in a mission's definition. Those of the whole mission and of the encounter always
/// apply. Those that an encounter grants to others apply either from its completion on or until
/// then.
namespace localserver::MissionBuffs {

using Encounter = missions::assets::missions::common::Encounter;
using EncounterAwards = missions::assets::missions::common::EncounterAwards;
using Mission = missions::assets::missions::common::Mission;
using MissionState = missions::services::missions::game::v1::MissionState;

/// Adds the buffs to the fighters or teams that they are for.
void AddTo(trov::services::fighting::common::v1::FightSetup& fight, const Mission& mission,
           const Encounter& encounter, const MissionState& state);

/// Returns the awards for winning the encounter, including the effects of buffs on rewards. These
/// buffs have the owner "player".
EncounterAwards SuccessAwards(const Mission& mission, const Encounter& encounter,
                              const MissionState& state);

}  // namespace localserver::MissionBuffs
