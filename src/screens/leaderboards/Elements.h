#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Registers the elements of the leaderboard screens.
void RegisterLeaderboardElements(toolkit::ElementRegistry& registry);

}  // namespace ui
