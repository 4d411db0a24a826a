/*
 * Adds seven element types, from the whole screen down to its rows and reward cards, to a registry
 * in one call.
 */
#include "screens/leaderboards/Elements.h"

#include "screens/leaderboards/LeaderboardsScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterLeaderboardElements(toolkit::ElementRegistry& registry) {
    registry.Add<LeaderboardEntry, LeaderboardList, LeaderboardMilestonesPanel, LeaderboardsScreen,
                 LeaderboardView, RankedRewardCard, RankedRewardsView>();
}

}  // namespace ui
