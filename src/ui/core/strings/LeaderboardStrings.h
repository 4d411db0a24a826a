#pragma once

#include "ui/core/strings/Text.h"

namespace ui::LeaderboardStrings {

inline constexpr Text Leaderboard{"ID_SCREENS_PVP_BASE_LEADERBOARD"};
inline constexpr Text Top{"ID_SCREENS_LEADERBOARDS_BASE_TOP"};
inline constexpr Text AroundYou{"ID_SCREENS_LEADERBOARDS_BASE_AROUND_YOU"};
inline constexpr Text Friends{"ID_SCREENS_LEADERBOARDS_BASE_FRIENDS"};
inline constexpr Text Milestones{"ID_SCREENS_LEADERBOARDS_BASE_MILESTONES"};
inline constexpr Text Rewards{"ID_SCREENS_LEADERBOARDS_BASE_REWARDS"};
inline constexpr Text RankedRewards{"ID_SCREENS_PVP_BASE_RANKED_REWARDS"};
// Who gets a reward: a single rank, a range of ranks, a percentile, or everyone with a minimum
// score.
inline constexpr Text RankFormat{"ID_SCREENS_LEADERBOARDS_BASE_RANK_FORMAT"};
inline constexpr Text RanksFormat{"ID_SCREENS_LEADERBOARDS_BASE_RANKS_FORMAT"};
inline constexpr Text PercentileFormat{"ID_SCREENS_LEADERBOARDS_BASE_PERCENTILE_FORMAT"};
inline constexpr Text MilestoneFormat{"ID_SCREENS_LEADERBOARDS_BASE_MILESTONE_FORMAT"};

}  // namespace ui::LeaderboardStrings
