#pragma once

#include "missions/state/MissionWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// Returns a `HeroCardData` for each of the characters.
toolkit::ItemsPtr CardsOf(const modes::CharactersWithHealth& characters,
                          const std::string& className, const std::string& namePrefix = {});

class MissionHudData : public VisualElementData {
public:
    MissionHudData(missions::MissionPtr mission, modes::CharactersWithHealth characters);

    const missions::MissionPtr Mission;
    const modes::CharactersWithHealth Characters;
    UI_PROP(toolkit::ItemsPtr, TeamFighters)
};

/// The overlay on a mission's map: "mission-hud__menu-button", and "mission-hud__team-button" with
/// the team in its current condition.
class MissionHud : public VisualElementWithSubscriptionsOf<MissionHudData> {
protected:
    void Bind() override;
};

}  // namespace ui
