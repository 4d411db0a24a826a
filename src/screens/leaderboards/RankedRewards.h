#pragma once

#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/stats/TrialMilestoneBar.h"

namespace ui {

/// What a leaderboard rewards: the ranks when it ends, or milestones as soon as their score is
/// reached.
enum class RewardsMode : int32_t { Ranks, Milestones };

class RankedRewardCardData : public ItemVisualElementData {
public:
    RankedRewardCardData(std::string label, const economy::BrokerageListPtr& rewards);

    const std::shared_ptr<BrokerageListData> Rewards = std::make_shared<BrokerageListData>();

    UI_PROP(std::string, RankLabel)  ///< the ranks or the score that earn the rewards
    UI_PROP(bool, IsReached, false)
};
using RankedRewardCards = std::vector<std::shared_ptr<RankedRewardCardData>>;

/// A row of rewards that can't be pressed. Contains a `BrokerageList`; the document binds the
/// label.
class RankedRewardCard : public VisualElementWithSubscriptionsOf<RankedRewardCardData> {
protected:
    bool OnDataSourceChanged(RankedRewardCardData* data) override;
};

class RankedRewardsViewData : public VisualElementData {
public:
    explicit RankedRewardsViewData(std::string leaderboardId, int32_t window = 0)
        : LeaderboardId(std::move(leaderboardId)), Window(window) {}

    const std::string LeaderboardId;
    const int32_t Window;  ///< the leaderboard's window for the player's score

    UI_PROP(RewardsMode, Mode, RewardsMode::Ranks)
};

/// Lists all rewards of a leaderboard in an `ItemListView`.
class RankedRewardsView : public VisualElementWithSubscriptionsOf<RankedRewardsViewData> {
public:
    /// Returns the rewards for ranks followed by those for percentiles, or the milestones in
    /// ascending order. Returns none if `table` is null.
    static RankedRewardCards BuildCards(const pursuits::RewardTablePtr& table, RewardsMode mode,
                                        double score);

protected:
    void Bind() override;
    void Dispose() override;

private:
    base::Subscription _rewards;
};

/// The player's progress toward the next milestone of a leaderboard.
class LeaderboardMilestonesPanelData : public VisualElementData {
public:
    LeaderboardMilestonesPanelData(const std::string& leaderboardId, int32_t window,
                                   std::function<void()> onViewMilestones);

    void Apply(const pursuits::RewardTablePtr& table, double score);

    const std::function<void()> OnViewMilestones;
    const std::shared_ptr<TrialMilestoneBarData> Milestone =
        std::make_shared<TrialMilestoneBarData>();

    UI_PROP(bool, HasMilestones, false)

private:
    base::Subscription _score;
};

/// Shows the progress in a `TrialMilestoneBar`. The button "leaderboard-milestones__button" opens
/// the list of all milestones.
class LeaderboardMilestonesPanel
    : public VisualElementWithSubscriptionsOf<LeaderboardMilestonesPanelData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(LeaderboardMilestonesPanelData* data) override;
};

}  // namespace ui
