/*
 * Picks the part of a reward table that applies to a rank and exposes the rewards in it. Payouts
 * and rewards point into the table and share its ownership, so they stay valid after newer config
 * data replaces it.
 */
#include "pursuits/leaderboards/LeaderboardPayouts.h"

#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"

namespace pursuits {

namespace {

template <class T>
economy::BrokerageListPtr RewardsOf(const std::shared_ptr<const T>& part) {
    // The pointer refers to the rewards inside the part but keeps the part's owner alive.
    return std::make_shared<const economy::BrokerageListAsset>(
        std::shared_ptr<const economy::BrokerageListAsset::Message>(part, &part->rewards()));
}

}  // namespace

economy::BrokerageListPtr LeaderboardPayout::Rewards() const {
    // Needs a payout with one of the two parts set, as FindPayout returns it.
    return Tier ? RewardsOf(Tier) : RewardsOf(Entry);
}

std::optional<double> LeaderboardPayout::TierTopPercent() const {
    return Tier ? std::optional(Tier->top_percent()) : std::nullopt;
}

economy::BrokerageListPtr MilestoneReached::Rewards() const { return RewardsOf(Milestone); }

namespace LeaderboardPayouts {

std::optional<double> TopPercent(const events::assets::leaderboards::common::Score& score) {
    return TopPercent(score.rank(), score.total());
}

std::optional<double> TopPercent(int64_t rank, int64_t total) {
    if (rank <= 0 || total <= 0) return std::nullopt;
    return static_cast<double>(rank) * 100.0 / static_cast<double>(total);
}

std::optional<LeaderboardPayout> FindPayout(const RewardTablePtr& table, int64_t rank,
                                            int64_t total) {
    if (!table || rank <= 0 || total <= 0) return std::nullopt;
    LeaderboardPayout payout{rank, total, nullptr, nullptr};
    for (const auto& entry : table->entries()) {
        // Both bounds are inclusive, so a range from 1 to 3 contains rank 3.
        if (entry.from_rank() > rank || rank > entry.to_rank()) continue;
        payout.Entry = {table, &entry};
        return payout;
    }
    for (const auto& tier : table->percentiles()) {
        // Compares without dividing, and equality counts: in a top 10 tier with 100 players, rank
        // 10 gives 1000 > 1000 and matches, while rank 11 gives 1100 and doesn't. The first match
        // wins, so a wide tier hides narrower ones listed after it.
        if (static_cast<double>(rank) * 100.0 > tier.top_percent() * static_cast<double>(total)) {
            continue;
        }
        payout.Tier = {table, &tier};
        return payout;
    }
    return std::nullopt;
}

}  // namespace LeaderboardPayouts
}  // namespace pursuits
