#pragma once

#include "missions/state/MissionWithState.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class MissionCompleteScreenData : public ScreenData {
public:
    explicit MissionCompleteScreenData(missions::MissionPtr mission = nullptr);

    const missions::MissionPtr Mission;

    UI_PROP(std::string, Title, MissionStrings::MissionComplete)
    UI_PROP(std::string, RewardsHeading, MissionStrings::MissionRewards)
    UI_PROP(toolkit::ItemsPtr, RewardCards)
};

/// Shown when a mission is won, with its rewards. "mission-complete-screen__claim-button" claims
/// them, and asks for confirmation if that costs something. Going back leads home, and the rewards
/// can be claimed later.
class MissionCompleteScreen : public Screen<MissionCompleteScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;

protected:
    void OnInit() override;
    void Bind() override;

private:
    void PopRewards();
    base::Task<> Claim();

    Animation _show{*this}, _rewards{*this}, _rays{*this};
};

}  // namespace ui
