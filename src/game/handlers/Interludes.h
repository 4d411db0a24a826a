#pragma once

#include <functional>

#include "base/Task.h"
#include "modes/fighting/MissionInterludeManager.h"

namespace game {

/// Tells the story before or after a mission, if it is due. `next` follows, in any case. Ends once
/// the story has begun.
base::Task<> TellInterlude(modes::InterludeQuery query, std::function<void()> next = {});

/// Tells the story that a mission is, as often as the player wants it.
base::Task<> TellStory(std::string interludeMissionId);

}  // namespace game
