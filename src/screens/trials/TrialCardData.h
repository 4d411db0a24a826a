#pragma once

#include "modes/trials/TrialsManager.h"
#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/widgets/stats/TrialMilestoneBar.h"

namespace ui {

/// How a player stands in a trial.
enum class TrialCardStatus : int32_t {
    Unknown,
    Ready,  ///< no run has begun
    InProgress,
    LossPending,
    OutOfRuns,
};

/// A trial, and how the player stands in it. Its card shows it, and so does the trial's own screen.
/// What isn't known yet is as for a trial without a run, a limit or an end.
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

    /// Those of the run that the player has seen, from which they count on.
    int64_t SeenPoints = 0;
    /// The config of the run that is on show: where it changes, the trial may have opened anew.
    TrialPtr SeenTrial;

    /// Keeps it all up from now on.
    void Follow();
    void FetchRank();

    AvailabilityWindow Window() const;
    /// Empty for none.
    std::string LeaderboardId() const;
    /// It can be looked at, but not played.
    bool IsReadOnly() const { return Availability() != AvailabilityState::Live; }
    /// Whether the run's points can be offered, or what a loss has left of them.
    bool CanCashOut() const;

    // What it all follows from.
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
    UI_PROP(std::string, PointsText)  ///< of the present run
    UI_PROP(std::string, RankText)
    UI_PROP(std::string, RunsLeftText)
    UI_PROP(bool, HasRunLimit)  ///< and some runs are left
    UI_PROP(bool, IsBestRunScoring)
    UI_PROP(bool, IsClosingSoon)

    void UpdateComputedProperties() override;

private:
    void FollowTrial(TrialPtr trial);
    void FollowWindow();
    void FollowLeaderboard();

    std::string _leaderboard;
    LatestRequest _rank;
    base::Subscription _trials, _state, _window, _milestones;
};
using TrialCardDataPtr = std::shared_ptr<TrialCardData>;

}  // namespace ui
