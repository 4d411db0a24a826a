#pragma once

#include "missions/services/missions/game/v1/mission.fwd.h"

namespace game {

/// A step on a mission's map may have led into another mission instead: the interface learns so.
/// With `follows` the player is led there. False where it hasn't.
bool TellOfRedirection(const missions::services::missions::game::v1::EncounterOpResponse& reply,
                       bool follows);

}  // namespace game
