#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "economy/brokerage/BrokerageEntry.h"
#include "events/assets/leaderboards/common/leaderboards.fwd.h"
#include "events/assets/leaderboards/common/reward_tables.fwd.h"

namespace pursuits {

using RewardTablePtr = std::shared_ptr<const events::assets::leaderboards::common::RewardTable>;

enum class LeaderboardPayoutKind : int32_t { Rank, Percentile };

/// The payout for a rank on a leaderboard, and the part of the reward table that defines it: either
/// a range of ranks or a percentile tier.
struct LeaderboardPayout {
    using RewardTableEntry = events::assets::leaderboards::common::RewardTableEntry;
    using RewardTablePercentile = events::assets::leaderboards::common::RewardTablePercentile;

    int64_t Rank = 0;
    int64_t Total = 0;
    std::shared_ptr<const RewardTableEntry> Entry;
    std::shared_ptr<const RewardTablePercentile> Tier;

    LeaderboardPayoutKind Kind() const {
        return Tier ? LeaderboardPayoutKind::Percentile : LeaderboardPayoutKind::Rank;
    }
    economy::BrokerageListPtr Rewards() const;
    std::optional<double> TierTopPercent() const;
};

namespace LeaderboardPayouts {

/// Returns the rank as a percentage of all players, such as 1 for rank 1 of 100. Not set for
/// unranked players.
std::optional<double> TopPercent(const events::assets::leaderboards::common::Score& score);
std::optional<double> TopPercent(int64_t rank, int64_t total);

/// Returns the first range of ranks that matches or, if there is none, the first tier. Not set for
/// a null table and for unranked players.
std::optional<LeaderboardPayout> FindPayout(const RewardTablePtr& table, int64_t rank,
                                            int64_t total);

}  // namespace LeaderboardPayouts

/// A rewarded score threshold that the player has just reached.
struct MilestoneReached {
    std::string LeaderboardId;
    int64_t ScoreThreshold = 0;
    std::shared_ptr<const events::assets::leaderboards::common::RewardTableMilestone> Milestone;

    economy::BrokerageListPtr Rewards() const;
};

using MilestoneReachedPtr = std::shared_ptr<const MilestoneReached>;

}  // namespace pursuits
