#pragma once

#include "base/Subscription.h"

namespace game {

/// Takes the player to each lobby that he enters, until the subscription ends.
base::Subscription FollowLobbies();

}  // namespace game
