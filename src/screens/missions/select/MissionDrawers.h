#pragma once

#include "screens/missions/select/MissionBrief.h"
#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/widgets/texts/Requirement.h"

namespace missions::campaigns {
class BookWithState;
}

namespace ui {

/// What a mission has none of isn't shown.
struct SideDrawerMissionSelectData : SideDrawerBaseData {
    SideDrawerMissionSelectData() : SideDrawerBaseData(UIPosition::Left, true, true) {}

    MissionCostData Cost;  ///< of its rewards
    std::vector<RequirementData> Requirements;
    std::vector<std::string> Modifiers;
    modes::CharactersWithHealth Opponents;
    economy::BrokerageListPtr Rewards;
    std::string MissionId;
    std::shared_ptr<const missions::campaigns::BookWithState> Book;
    std::function<void()> Prepare, ViewMap;
};

/// A story's mission before it starts. Whoever is in another one chooses first which it shall be.
class SideDrawerMissionSelect final : public ScreenWithSideDrawer<SideDrawerMissionSelectData> {
protected:
    void OnInit() override;
    void Bind() override;

private:
    void ShowRewardsButton();
    void Leave(const std::function<void()>& next);
    void Prepare();
};

/// Says that another mission is running.
class SideDrawerMissionInProgress final : public VisualElementWithSubscriptions {
public:
    std::function<void()> ClickCallback;

protected:
    void Bind() override;
};

struct SideDrawerMissionRewardsData : SideDrawerBaseData {
    SideDrawerMissionRewardsData() : SideDrawerBaseData(UIPosition::Left, true, true) {}

    economy::BrokerageListPtr Rewards;  ///< null until the player has any
    std::string CostTitle;
    MissionCostData Cost;
    std::string ClaimText;
    std::optional<bool> CanClaim;  ///< without it there is no button
    std::function<void()> Claim;
};

/// What a mission brings once it is complete.
class SideDrawerMissionRewards final : public ScreenWithSideDrawer<SideDrawerMissionRewardsData> {
protected:
    void OnInit() override;
};

}  // namespace ui
