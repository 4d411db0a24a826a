#pragma once

#include "base/DisposableCollection.h"

namespace game {

/// Opens what the app's own links name, for as long as the subscriptions last: the routes of
/// `LinkRoutingManager` with what the game does for them.
void AddLinkRoutes(base::DisposableCollection& subs);

/// To the missions of the book that a link led to last, or home where none has.
void GoToMissionSelect();

}  // namespace game
