#pragma once

#include "missions/state/MissionWithState.h"
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui {

class MenuData : public ScreenData {
public:
    explicit MenuData(missions::MissionPtr mission = nullptr);

    const missions::MissionPtr Mission;

    UI_PROP(std::string, MissionTitle)
    UI_PROP(std::string, MissionSubtitleLocID)
    UI_PROP(std::string, BuffsHeading)
    UI_PROP(std::string, RewardsHeading)
    UI_PROP(toolkit::ItemsPtr, StatusEffects)
    UI_PROP(toolkit::ItemsPtr, RewardCards)
};

/// Shows the mission's status effects and rewards, and two ways to leave:
/// "mission-map-menu__exit-mission-button" keeps the mission running, and
/// "mission-map-menu__abandon-mission-button" gives it up.
class MissionMapMenu : public DialogWithCloseTemplate<MenuData> {
protected:
    void OnInit() override;
    void Bind() override;
    bool OnDataSourceChanged(MenuData* data) override;

private:
    void AskToAbandon();
};

}  // namespace ui
