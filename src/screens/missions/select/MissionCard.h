#pragma once

#include "missions/campaigns/MissionWithState.h"
#include "missions/state/MissionWithState.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/inputs/ScrollButtonViewBase.h"

namespace ui {

/// Returns why the player can't start the mission yet.
std::string LockedTextOf(const missions::campaigns::MissionWithState& mission);

/// The card of a campaign mission. Shows the title and the player's progress, or why the mission is
/// locked, and is kept up to date. Whether the mission is new or in progress is shown once the
/// server has sent its state.
class MissionCard final : public ScrollButtonViewBase {
public:
    void SetData(missions::campaigns::MissionPtr mission);

    /// Called with the mission's state, which is null until the server has sent it, and its
    /// details.
    std::function<void(missions::MissionPtr, missions::campaigns::MissionPtr)> OnSelected;

protected:
    void OnAnimatePress() override;
    void OnAnimateRelease(bool isCancelled) override;
    void OnClick() override;
    void OnClickCancelled() override {}

private:
    void ShowMission();

    missions::campaigns::MissionPtr _details;
    missions::MissionPtr _mission;
    base::Subscription _detailsChange, _missionChange;
    LatestRequest _refresh;
    Animation _press{*this};
};

}  // namespace ui
