#pragma once

#include "screens/leaderboards/LeaderboardView.h"
#include "screens/leaderboards/RankedRewards.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

struct LeaderboardsScreenData : ScreenData {
    /// If `rewards` is set, the screen starts with these rewards, provided there are any. Otherwise
    /// it starts with the best players.
    explicit LeaderboardsScreenData(std::string leaderboardId = {},
                                    std::optional<RewardsMode> rewards = {}, int32_t window = 0);

    const std::string LeaderboardId;
    const int32_t Window;
    std::optional<RewardsMode> ShownRewards;  ///< empty while scores are shown
};

/// Shows the best players, those ranked near the player, and the player's friends. If the
/// leaderboard rewards ranks or milestones, the side menu leads to those, too.
class LeaderboardsScreen final : public Screen<LeaderboardsScreenData> {
protected:
    void Bind() override;

private:
    void BuildSideMenu(const pursuits::RewardTablePtr& table);
    void OnViewSelected(LeaderboardViewType view);
    void ShowRewards(RewardsMode mode);
    void UpdateContent();

    std::shared_ptr<LeaderboardViewData> _scores;
    std::shared_ptr<RankedRewardsViewData> _rewards;
    int _milestonesItemIndex = -1;
};

}  // namespace ui
