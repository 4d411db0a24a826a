#pragma once

#include "screens/missions/select/MissionBrief.h"
#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/widgets/texts/Requirement.h"

namespace missions::campaigns {
class BookWithState;
}

namespace ui {

/// The drawer hides the sections for which there is no data.
struct SideDrawerMissionSelectData : SideDrawerBaseData {
    SideDrawerMissionSelectData() : SideDrawerBaseData(UIPosition::Left, true, true) {}

    MissionCostData Cost;  ///< the price for claiming the rewards
    std::vector<RequirementData> Requirements;
    std::vector<std::string> Modifiers;
    modes::CharactersWithHealth Opponents;
    economy::BrokerageListPtr Rewards;
    std::string MissionId;
    std::shared_ptr<const missions::campaigns::BookWithState> Book;
    std::function<void()> Prepare, ViewMap;
};

/// Describes a mission of the story before it starts. If the player is in another mission, they
/// first choose between the two.
class SideDrawerMissionSelect final : public ScreenWithSideDrawer<SideDrawerMissionSelectData> {
protected:
    void OnInit() override;
    void Bind() override;

private:
    void ShowRewardsButton();
    void Leave(const std::function<void()>& next);
    void Prepare();
};

/// A notice that another mission is in progress.
class SideDrawerMissionInProgress final : public VisualElementWithSubscriptions {
public:
    std::function<void()> ClickCallback;

protected:
    void Bind() override;
};

struct SideDrawerMissionRewardsData : SideDrawerBaseData {
    SideDrawerMissionRewardsData() : SideDrawerBaseData(UIPosition::Left, true, true) {}

    economy::BrokerageListPtr Rewards;  ///< null until the player has earned any
    std::string CostTitle;
    MissionCostData Cost;
    std::string ClaimText;
    std::optional<bool> CanClaim;  ///< if empty, there is no button
    std::function<void()> Claim;
};

/// Shows the rewards for completing a mission.
class SideDrawerMissionRewards final : public ScreenWithSideDrawer<SideDrawerMissionRewardsData> {
protected:
    void OnInit() override;
};

}  // namespace ui
