#pragma once

#include "missions/state/MissionWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "screens/missions/map/NofMList.h"
#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {

class TeamDetailsData : public ScreenData {
public:
    explicit TeamDetailsData(missions::MissionPtr mission = nullptr,
                             modes::CharactersWithHealth characters = {})
        : Mission(std::move(mission)), Characters(std::move(characters)) {}

    const missions::MissionPtr Mission;
    const modes::CharactersWithHealth Characters;
};

/// Shows the heroes in a mission and the cards that the player has picked there, if any. The
/// `TabView` is in "mission-map-team-details__tab-view__container".
class MissionMapTeamDetails : public DialogWithCloseTemplate<TeamDetailsData> {
protected:
    void Bind() override;
};

class TeamDetailsMainTabData : public VisualElementData {
public:
    explicit TeamDetailsMainTabData(missions::MissionPtr mission = nullptr,
                                    const modes::CharactersWithHealth& characters = {});

    const missions::MissionPtr Mission;
    /// A `HeroCardData` for each hero.
    UI_PROP(toolkit::ItemsPtr, TeamFighters)
};

/// Shows the heroes with their health, and "mission-map-team-details__main-tab__heal-button".
class MissionMapTeamDetailsMainTab
    : public VisualElementWithSubscriptionsOf<TeamDetailsMainTabData> {
protected:
    void Bind() override;
};

/// Shows an `NofMListData` whose selection can't be changed.
class MissionMapTeamDetailsCardsTab : public VisualElementWithSubscriptionsOf<NofMListData> {
protected:
    bool OnDataSourceChanged(NofMListData* data) override;
};

}  // namespace ui
