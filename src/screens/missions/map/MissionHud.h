#pragma once

#include "missions/state/MissionWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// A `HeroCardData` for each of them.
toolkit::ItemsPtr CardsOf(const modes::CharactersWithHealth& characters,
                          const std::string& className, const std::string& namePrefix = {});

class MissionHudData : public VisualElementData {
public:
    MissionHudData(missions::MissionPtr mission, modes::CharactersWithHealth characters);

    const missions::MissionPtr Mission;
    const modes::CharactersWithHealth Characters;
    UI_PROP(toolkit::ItemsPtr, TeamFighters)
};

/// Over a mission's map: "mission-hud__menu-button", and "mission-hud__team-button" with the team
/// as the mission has left it.
class MissionHud : public VisualElementWithSubscriptionsOf<MissionHudData> {
protected:
    void Bind() override;
};

}  // namespace ui
