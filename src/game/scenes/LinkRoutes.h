#pragma once

#include "base/DisposableCollection.h"

namespace game {

/// Registers the routes of links into the app with `LinkRoutingManager`. They work as long as the
/// subscriptions in `subs` last.
void AddLinkRoutes(base::DisposableCollection& subs);

/// Opens the missions of the book that a link opened last, or the home menu if there is none.
void GoToMissionSelect();

}  // namespace game
