#pragma once

#include "screens/leaderboards/LeaderboardsScreen.h"
#include "screens/pvp/GameModeData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// All facts about a game mode at a glance: texts, which its document binds, its icon, the first
/// `AsyncImage`, the `TimerLabel` of "game-info__availability-timer", "game-info__rewards" for what
/// a win gives, and the `StandardButton` of "game-info__info-button", which tells more.
///
/// A mode with a leaderboard has "game-info__board", a `LeaderboardView` of the best players with
/// buttons that lead to all of them and to the rewards; before it begins there is only
/// "game-info__upcoming-rewards-button". What the player has reached there is shown as it comes.
/// Other modes have "game-info__plain" with their `GameModeRulesDisplay`.
class GameInfo : public VisualElementWithEditorConfigSwitch<GameModeData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(GameModeData* mode) override;
    void OnDetach() override;

private:
    void FollowLeaderboard(const std::string& leaderboardId);
    /// With a mode it leads to rewards, else to scores.
    void SetUpLeaderboardButton(const char* button, const std::string& label, const char* icon,
                                std::optional<RewardsMode> rewards);

    std::string _leaderboard;  ///< the one on show
    base::Subscription _milestones;
};

}  // namespace ui
