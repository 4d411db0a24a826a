/*
 * Turns a leaderboard's reward table and the player's score into reward cards and into progress
 * toward the next milestone. The list view and the panel data both subscribe through one helper,
 * which hands over the latest table together with the latest score after each change. The list
 * then rebuilds its cards from scratch, while the panel data updates the properties it already
 * has. The callbacks capture their owner, so each owner keeps its subscription in a member.
 */
#include "screens/leaderboards/RankedRewards.h"

#include <algorithm>
#include <map>

#include "base/Operators.h"
#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/LeaderboardStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using namespace events::assets::leaderboards::common;
using pursuits::LeaderboardsManager;
using pursuits::RewardTablePtr;
using pursuits::ScorePtr;

namespace {

// Indexed by rank minus one, so the order here is the order of the ranks.
constexpr const char* RankClasses[] = {"ranked-reward-card--first", "ranked-reward-card--second",
                                       "ranked-reward-card--third"};

/// Calls `f` with the leaderboard's rewards and the player's score whenever one of them changes.
/// The score is 0 until it is known.
template <class F>
base::Subscription FollowRewardsAndScore(const std::string& leaderboardId, int32_t window, F f) {
    // Without a manager or an ID the subscription is empty and `f` is never called, so the caller
    // keeps its initial state.
    auto* const manager = GameUIManager::ManagerOfType<LeaderboardsManager>();
    if (!manager || leaderboardId.empty()) return {};
    // Combining waits until both sources have a value. The null score at the start lets the
    // rewards appear before the score has arrived.
    return base::CombineLatest([](const RewardTablePtr& table,
                                  const ScorePtr& score) { return std::pair(table, score); },
                               manager->ObservableRankedRewardsForLeaderboard(leaderboardId),
                               manager->ObserveScore(leaderboardId, window).StartWith(nullptr))
        .Subscribe([f = std::move(f)](const std::pair<RewardTablePtr, ScorePtr>& latest) {
            f(latest.first, latest.second ? latest.second->score() : 0);
        });
}

// Sorts the milestones by threshold and keeps those that share one: 500, 100, 100 becomes 100,
// 100, 500. `table` must not be null, and the pointers lead into it, so the result may not outlive
// the table.
std::multimap<int64_t, const RewardTableMilestone*> ByThreshold(const RewardTablePtr& table) {
    std::multimap<int64_t, const RewardTableMilestone*> milestones;
    for (const auto& milestone : table->milestones()) {
        milestones.emplace(milestone.score_threshold(), &milestone);
    }
    return milestones;
}

}  // namespace

RankedRewardCardData::RankedRewardCardData(std::string label,
                                           const economy::BrokerageListPtr& rewards) {
    SetRankLabel(std::move(label));
    Rewards->SetBrokerageList(rewards);
}

bool RankedRewardCard::OnDataSourceChanged(RankedRewardCardData* data) {
    if (!data) return false;
    // Set once per data source. That is enough for cards from `BuildCards`, which sets the flag
    // before it returns them.
    EnableClass("ranked-reward-card--reached", data->IsReached());
    MustQ<BrokerageList>(*this).SetDataSource(data->Rewards);
    return true;
}

RankedRewardCards RankedRewardsView::BuildCards(const RewardTablePtr& table, RewardsMode mode,
                                                double score) {
    RankedRewardCards cards;
    if (!table) return cards;
    const auto add = [&](const std::string& label, const auto& part) {
        // Shares ownership of the whole table but points at the rewards inside it. The table thus
        // stays alive as long as a card uses a part of it, even after a newer table has arrived.
        const std::shared_ptr<const zek::assets::brokerage::common::BrokerageListAsset> rewards(
            table, &part.rewards());
        // Returns a copy of the pointer, not a reference into `cards`, which would dangle once the
        // vector grows.
        return cards.emplace_back(std::make_shared<RankedRewardCardData>(
            label, std::make_shared<economy::BrokerageListAsset>(rewards)));
    };
    if (mode == RewardsMode::Milestones) {
        // A threshold equal to the score counts as reached: with a score of 250, the cards for 100
        // and 250 are marked and the one for 500 is not.
        for (const auto& [threshold, milestone] : ByThreshold(table)) {
            add(StringUtils::Format(LeaderboardStrings::MilestoneFormat,
                                    StringUtils::FormatNumber(threshold)),
                *milestone)
                ->SetIsReached(score >= static_cast<double>(threshold));
        }
        return cards;
    }
    for (const auto& band : table->entries()) {
        const int32_t from = band.from_rank(), to = band.to_rank();
        const auto card =
            add(from == to ? StringUtils::Format(LeaderboardStrings::RankFormat, from)
                           : StringUtils::Format(LeaderboardStrings::RanksFormat, from, to),
                band);
        // Only a band of exactly one rank gets a class: 2 to 2 takes the second one, while 1 to 3
        // and 4 to 4 take none. The check for a positive rank keeps the index from becoming
        // negative.
        if (from == to && from > 0 && from <= std::ssize(RankClasses)) {
            card->SetItemClassName(RankClasses[from - 1]);
        }
    }
    // Sorts the tiers from the smallest percentage to the largest, whatever their order in the
    // table. Tiers with the same percentage are all kept.
    std::multimap<double, const RewardTablePercentile*> tiers;
    for (const auto& tier : table->percentiles()) tiers.emplace(tier.top_percent(), &tier);
    for (const auto& [percent, tier] : tiers) {
        add(StringUtils::Format(LeaderboardStrings::PercentileFormat, percent), *tier);
    }
    return cards;
}

void RankedRewardsView::Bind() {
    RegisterPropertyChangeCallback("Mode", [this](RankedRewardsViewData& data) {
        const RewardsMode mode = data.Mode();
        EnableClass("ranked-rewards-view--milestones", mode == RewardsMode::Milestones);
        // The callback holds a copy of the mode, so a new mode needs a new subscription. The ID
        // and the window are constant for a data source.
        _rewards =
            FollowRewardsAndScore(data.LeaderboardId, data.Window,
                                  [this, mode](const RewardTablePtr& table, double score) {
                                      MustQ<ItemListView>(*this).SetItemsSource(
                                          toolkit::MakeItems(BuildCards(table, mode, score)));
                                  });
    });
}

void RankedRewardsView::Dispose() {
    // Ends the updates before the base class disposes the view, because the callback looks up a
    // child element of it.
    _rewards.End();
    VisualElementWithSubscriptionsOf::Dispose();
}

LeaderboardMilestonesPanelData::LeaderboardMilestonesPanelData(
    const std::string& leaderboardId, int32_t window, std::function<void()> onViewMilestones)
    : OnViewMilestones(std::move(onViewMilestones)),
      _score(FollowRewardsAndScore(
          leaderboardId, window,
          [this](const RewardTablePtr& table, double score) { Apply(table, score); })) {}

void LeaderboardMilestonesPanelData::Apply(const RewardTablePtr& table, double score) {
    SetHasMilestones(table && !table->milestones().empty());
    // Without milestones the bar's data keeps its former values, and `HasMilestones` tells that
    // they don't count.
    if (!HasMilestones()) return;
    const auto milestones = ByThreshold(table);
    // Finds the first threshold strictly above the score. With 100, 250 and 500, a score of 250
    // leads to 500, and a score of 500 finds none, which sets the threshold to 0.
    const auto next = std::ranges::find_if(milestones, [score](const auto& milestone) {
        return static_cast<double>(milestone.first) > score;
    });
    Milestone->SetBanked(static_cast<int64_t>(score));
    Milestone->SetThreshold(next == milestones.end() ? 0 : next->first);
}

void LeaderboardMilestonesPanel::Bind() {
    MustQFromInstance<StandardButton>(*this, "leaderboard-milestones__button")
        .SetUp(StandardButtonStyle::Tertiary, LeaderboardStrings::Milestones, [this] {
            // Looks the data up at each press, so the button follows a data source that was
            // replaced after `Bind`.
            const auto* const data = DataSourceOfType();
            if (data && data->OnViewMilestones) data->OnViewMilestones();
        });
}

bool LeaderboardMilestonesPanel::OnDataSourceChanged(LeaderboardMilestonesPanelData* data) {
    if (data) MustQ<TrialMilestoneBar>(*this).SetDataSource(data->Milestone);
    return data != nullptr;
}

}  // namespace ui
