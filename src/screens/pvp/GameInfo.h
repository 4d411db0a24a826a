#pragma once

#include "screens/leaderboards/LeaderboardsScreen.h"
#include "screens/pvp/GameModeData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// Shows the rewards of a milestone, unless it is already shown. Closing the overlay removes the
/// milestone from the queue and calls `then`.
void ShowMilestone(const pursuits::MilestoneReachedPtr& milestone,
                   const std::function<void()>& then = {});

/// A summary of a game mode. The document binds the texts and contains the mode's icon (the first
/// `AsyncImage`), a `TimerLabel` in "game-info__availability-timer", the rewards for a win in
/// "game-info__rewards", and a `StandardButton` in "game-info__info-button" that opens the details.
///
/// If the mode has a leaderboard, "game-info__board" shows the best players in a `LeaderboardView`,
/// with buttons that open the full leaderboard and its rewards. Before the mode begins, only
/// "game-info__upcoming-rewards-button" is shown instead. Milestones that the player reaches on the
/// leaderboard pop up while this element is attached. Modes without a leaderboard show their
/// `GameModeRulesDisplay` in "game-info__plain".
class GameInfo : public VisualElementWithEditorConfigSwitch<GameModeData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(GameModeData* mode) override;
    void OnDetach() override;

private:
    /// Makes the rewards smaller if there is little room for them, as on a phone with a home
    /// indicator, or hides them.
    void FitRewards();
    void FollowLeaderboard(const std::string& leaderboardId);
    /// The button opens the leaderboard at the given rewards, or at the scores if `rewards` is
    /// empty.
    void SetUpLeaderboardButton(const char* button, const std::string& label, const char* icon,
                                std::optional<RewardsMode> rewards);

    std::string _leaderboard;  ///< ID of the leaderboard shown
    base::Subscription _milestones;
};

}  // namespace ui
