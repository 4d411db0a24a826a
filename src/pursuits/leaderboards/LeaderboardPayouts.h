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

/// What a place on a leaderboard earns, and the part of the reward table that says so: either a
/// range of ranks or a tier.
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

/// 1 for one who is better than 99 of 100. None for who isn't ranked.
std::optional<double> TopPercent(const events::assets::leaderboards::common::Score& score);
std::optional<double> TopPercent(int64_t rank, int64_t total);

/// Ranges of ranks go before tiers, and of each kind the first that matches counts. None for a null
/// table and for who isn't ranked.
std::optional<LeaderboardPayout> FindPayout(const RewardTablePtr& table, int64_t rank,
                                            int64_t total);

}  // namespace LeaderboardPayouts

/// The player has just reached this score, which is rewarded.
struct MilestoneReached {
    std::string LeaderboardId;
    int64_t ScoreThreshold = 0;
    std::shared_ptr<const events::assets::leaderboards::common::RewardTableMilestone> Milestone;

    economy::BrokerageListPtr Rewards() const;
};

using MilestoneReachedPtr = std::shared_ptr<const MilestoneReached>;

}  // namespace pursuits
