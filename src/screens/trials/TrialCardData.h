#pragma once

#include "modes/trials/TrialsManager.h"
#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/widgets/stats/TrialMilestoneBar.h"

namespace ui {

/// The state of a player's run in a trial.
enum class TrialCardStatus : int32_t {
    Unknown,
    Ready,  ///< the run hasn't begun
    InProgress,
    LossPending,
    OutOfRuns,
};

/// A trial and the player's progress in it, as shown on its card and on its own screen. Until the
/// data has arrived, the trial appears to have no run, no limit and no end.
class TrialCardData : public ItemVisualElementData,
                      public std::enable_shared_from_this<TrialCardData> {
public:
    using TrialPtr = modes::TrialsManager::TrialPtr;
    using StatePtr = modes::TrialsManager::TrialStatePtr;
    using RewardTablePtr = pursuits::RewardTablePtr;

    explicit TrialCardData(std::string trialId) : TrialId(std::move(trialId)) {
        SetItemVisualElementNameSpecifier("trial-card__" + TrialId);
    }

    const std::string TrialId;
    const std::shared_ptr<TrialMilestoneBarData> MilestoneBar =
        std::make_shared<TrialMilestoneBarData>();

    /// The points of the run that were shown last. The screen counts up from there.
    int64_t SeenPoints = 0;
    /// The config when the run was last fetched. If it has changed, the trial may have opened
    /// again.
    TrialPtr SeenTrial;

    /// Starts to keep all data up to date.
    void Follow();
    void FetchRank();

    AvailabilityWindow Window() const;
    /// Returns an empty string if the trial has no leaderboard.
    std::string LeaderboardId() const;
    /// Returns true if the trial can be viewed, but not played.
    bool IsReadOnly() const { return Availability() != AvailabilityState::Live; }
    /// Returns whether the player can cash out the run's points, or what a loss has left of them.
    bool CanCashOut() const;

    // The source data for the properties below.
    UI_PROP(TrialPtr, Trial)
    UI_PROP(StatePtr, State)
    UI_PROP(RewardTablePtr, Milestones)
    UI_PROP(int32_t, LeaderboardRank)  ///< 0 for none
    UI_PROP(AvailabilityState, Availability, AvailabilityState::Live)

    UI_PROP(TrialCardStatus, Status, TrialCardStatus::Ready)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, Description)
    UI_PROP(std::string, Icon)
    UI_PROP(std::string, PointsIcon)
    UI_PROP(std::string, TierText)
    UI_PROP(std::string, StreakText)
    UI_PROP(std::string, PointsText)  ///< of the current run
    UI_PROP(std::string, RankText)
    UI_PROP(std::string, RunsLeftText)
    UI_PROP(bool, HasRunLimit)  ///< the number of runs is limited, and some are left
    UI_PROP(bool, IsBestRunScoring)
    UI_PROP(bool, IsClosingSoon)

    void UpdateComputedProperties() override;

private:
    void FollowTrial(TrialPtr trial);
    void FollowWindow();
    void FollowLeaderboard();

    std::string _leaderboard;
    LatestRequest _rank;
    base::Subscription _trials, _state, _window, _milestones, _score;
};
using TrialCardDataPtr = std::shared_ptr<TrialCardData>;

}  // namespace ui
