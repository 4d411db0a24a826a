#pragma once

#include "base/DisposableCollection.h"

namespace game {

/// Opens what the app's own links name, for as long as the subscriptions last: the routes of
/// `LinkRoutingManager` with what the game does for them.
void AddLinkRoutes(base::DisposableCollection& subs);

}  // namespace game
