#pragma once

#include "heroes/roster/ICharacter.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

struct RosterScreenData : ScreenData {
    RosterScreenData();
};

/// All heroes of the player, the strongest first. A tap on a card leads to his pages, and swipes
/// there to the others.
class CharacterRoster : public Screen<RosterScreenData> {
protected:
    void Bind() override;

private:
    std::vector<heroes::ICharacterPtr> _characters;
};

}  // namespace ui
