#pragma once

#include "missions/campaigns/MissionWithState.h"
#include "missions/state/MissionWithState.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/inputs/ScrollButtonViewBase.h"

namespace ui {

/// Why the player can't begin the mission yet.
std::string LockedTextOf(const missions::campaigns::MissionWithState& mission);

/// A mission of a campaign as a card: how it is called, how far the player has come, or why he
/// can't begin it. It follows both. Once the server has told, it also marks what is new, running or
/// completed.
class MissionCard final : public ScrollButtonViewBase {
public:
    void SetData(missions::campaigns::MissionPtr mission);

    /// What the player is doing in it is null until the server has told.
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
