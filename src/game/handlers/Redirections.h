#pragma once

#include "missions/services/missions/game/v1/mission.fwd.h"

namespace game {

/// Checks whether a move on a mission's map has led to another mission, and if so, notifies the
/// interface and returns true. With `follows`, that mission is opened.
bool TellOfRedirection(const missions::services::missions::game::v1::EncounterOpResponse& reply,
                       bool follows);

}  // namespace game
