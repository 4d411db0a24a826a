#pragma once

#include "missions/state/MissionWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "screens/heroes/HeroCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class MissionHudData : public VisualElementData {
public:
    MissionHudData(missions::MissionPtr mission, const modes::CharactersWithHealth& characters);

    const missions::MissionPtr Mission;
    /// A `HeroCardData` for each hero in the mission.
    UI_PROP(toolkit::ItemsPtr, TeamFighters)
};

/// Over a mission's map: "mission-hud__menu-button", and "mission-hud__team-button" with the team
/// as the mission has left it.
class MissionHud : public VisualElementWithSubscriptionsOf<MissionHudData> {
protected:
    void Bind() override;
};

}  // namespace ui
