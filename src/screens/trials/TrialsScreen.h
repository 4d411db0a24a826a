#pragma once

#include "missions/state/MissionWithState.h"
#include "screens/trials/TrialCardData.h"
#include "screens/trials/TrialLadder.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class StandardResourceCostButtonData;
class StandardButtonData;

class TrialsScreenData : public ScreenData {
public:
    explicit TrialsScreenData(std::string trialId = {});

    const TrialCardDataPtr Trial;
};

/// A trial, in which the player advances fight by fight. Points are at risk until they are cashed
/// out. After a lost fight the player pays for a recovery or cashes out what is left.
class TrialsScreen final : public Screen<TrialsScreenData> {
protected:
    void Bind() override;
    void OnDetach() override { _rewards.End(); }

private:
    const TrialCardData& Trial() const { return *Data()->Trial; }
    /// Returns null until the config data has been loaded.
    missions::MissionPtr Mission() const;
    /// Updates the screen in the next frame.
    void Refresh() { _refresh->ExecuteLater(0); }
    /// Follows the player's resources and milestones, and shows the rewards of the last fight.
    void FollowPlayer();
    void ShowTrial();
    /// Fetches the new runs if the trial has opened again, which can also happen during a fight.
    void FetchNewRuns();
    void ShowLadder();
    void ShowTierReward();
    void ShowRecoverCost();

    void OnFightPressed();
    void StartLockedFight(const missions::MissionPtr& mission);
    void OnCashOutPressed();
    std::string BuildCashoutConfirmBody() const;
    void CashOut();
    void OnRecoverPressed();

    std::shared_ptr<StandardButtonData> _cashOut;
    std::shared_ptr<StandardResourceCostButtonData> _recover;
    const TrialRewardNodePtr _reward = std::make_shared<TrialRewardNodeData>();
    TrialCardData::StatePtr _shown;  ///< the state shown
    toolkit::ItemPtr _refresh;
    base::Subscription _rewards;
    base::Task<> _fight;
    LatestRequest _points, _tierRewards, _cost;
};

}  // namespace ui
