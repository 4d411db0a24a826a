#pragma once

#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/stats/TrialMilestoneBar.h"

namespace ui {

/// What a leaderboard rewards: places, once it ends, or scores, as soon as they are reached.
enum class RewardsMode : int32_t { Ranks, Milestones };

class RankedRewardCardData : public ItemVisualElementData {
public:
    RankedRewardCardData(std::string label, const economy::BrokerageListPtr& rewards);

    const std::shared_ptr<BrokerageListData> Rewards = std::make_shared<BrokerageListData>();

    UI_PROP(std::string, RankLabel)  ///< who gets it
    UI_PROP(bool, IsReached, false)
};
using RankedRewardCards = std::vector<std::shared_ptr<RankedRewardCardData>>;

/// A line of rewards, which are there to be seen, not pressed. It holds a `BrokerageList`, and its
/// document binds the label.
class RankedRewardCard : public VisualElementWithSubscriptionsOf<RankedRewardCardData> {
protected:
    bool OnDataSourceChanged(RankedRewardCardData* data) override;
};

class RankedRewardsViewData : public VisualElementData {
public:
    explicit RankedRewardsViewData(std::string leaderboardId, int32_t window = 0)
        : LeaderboardId(std::move(leaderboardId)), Window(window) {}

    const std::string LeaderboardId;
    const int32_t Window;  ///< of the player's score

    UI_PROP(RewardsMode, Mode, RewardsMode::Ranks)
};

/// All that a leaderboard gives, in an `ItemListView`.
class RankedRewardsView : public VisualElementWithSubscriptionsOf<RankedRewardsViewData> {
public:
    /// First ranks, then percentiles, or milestones in the order of their scores. None for a null
    /// table.
    static RankedRewardCards BuildCards(const pursuits::RewardTablePtr& table, RewardsMode mode,
                                        double score);

protected:
    void Bind() override;
    void Dispose() override;

private:
    base::Subscription _rewards;
};

/// How far the player is on the way to the leaderboard's next milestone.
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

/// Shows it with a `TrialMilestoneBar`. The button "leaderboard-milestones__button" leads to all
/// milestones.
class LeaderboardMilestonesPanel
    : public VisualElementWithSubscriptionsOf<LeaderboardMilestonesPanelData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(LeaderboardMilestonesPanelData* data) override;
};

}  // namespace ui
