#pragma once

#include "screens/leaderboards/LeaderboardView.h"
#include "screens/leaderboards/RankedRewards.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

struct LeaderboardsScreenData : ScreenData {
    /// With a mode it begins with rewards, if there are any, and else with the best players.
    explicit LeaderboardsScreenData(std::string leaderboardId = {},
                                    std::optional<RewardsMode> rewards = {}, int32_t window = 0);

    const std::string LeaderboardId;
    const int32_t Window;
    std::optional<RewardsMode> ShownRewards;  ///< none while scores are on show
};

/// Who leads, who is near the player, and how his friends do. Where the leaderboard rewards ranks
/// or scores its side menu leads there, too.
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
