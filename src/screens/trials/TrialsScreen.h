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

/// One trial, which the player climbs fight by fight. Points that are won are at risk until they
/// are offered; after a lost fight the player pays for a recovery, or offers the rest.
class TrialsScreen final : public Screen<TrialsScreenData> {
protected:
    void Bind() override;
    void OnDetach() override { _rewards.End(); }

private:
    const TrialCardData& Trial() const { return *Data()->Trial; }
    /// Null before the config data is there.
    missions::MissionPtr Mission() const;
    /// With the next frame.
    void Refresh() { _refresh->ExecuteLater(0); }
    /// What the player has got, and what was won in the last fight.
    void FollowPlayer();
    void ShowTrial();
    /// The server has one where the trial has opened anew, also during the last fight.
    void FetchNewRun();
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
    TrialCardData::StatePtr _shown;  ///< the state that is on show
    toolkit::ItemPtr _refresh;
    base::Subscription _rewards;
    base::Task<> _fight;
    LatestRequest _points, _tierRewards, _cost;
};

}  // namespace ui
