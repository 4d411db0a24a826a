#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Adds what the leaderboards are made of.
void RegisterLeaderboardElements(toolkit::ElementRegistry& registry);

}  // namespace ui
