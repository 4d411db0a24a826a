#pragma once

#include <functional>

#include "base/Task.h"
#include "modes/fighting/MissionInterludeManager.h"

namespace game {

/// Shows the story before or after a mission, if it is due. `next` is called afterwards, or at once
/// if there is no story. The task completes when the story has begun.
base::Task<> TellInterlude(modes::InterludeQuery query, std::function<void()> next = {});

/// Shows the story of an interlude mission. It can be repeated as often as the player likes.
base::Task<> TellStory(std::string interludeMissionId);

}  // namespace game
