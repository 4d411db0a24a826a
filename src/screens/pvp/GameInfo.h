#pragma once

#include "screens/pvp/GameModeData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// All facts about a game mode at a glance: texts, which its document binds, its icon, the first
/// `AsyncImage`, the `TimerLabel` of
/// "game-info__availability-timer", the `GameModeRulesDisplay` of "game-info__rules",
/// "game-info__rewards" for what a win gives, and the `StandardButton` of "game-info__info-button",
/// which tells more. Rewards for what the player has reached on the mode's leaderboard are shown as
/// they come.
class GameInfo : public VisualElementWithEditorConfigSwitch<GameModeData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(GameModeData* mode) override;
    void OnDetach() override;

private:
    void FollowMilestones(const std::string& leaderboardId);

    std::string _leaderboard;  ///< that of the milestones
    base::Subscription _milestones;
};

}  // namespace ui
