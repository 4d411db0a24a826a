#pragma once

#include "base/Subscription.h"

namespace game {

/// Opens the screen of each lobby that the player enters, until the subscription ends.
base::Subscription FollowLobbies();

}  // namespace game
