#pragma once

#include "heroes/roster/ICharacter.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class ItemGridView;

struct RosterScreenData : ScreenData {
    RosterScreenData();
};

/// All of the player's heroes, the strongest first. A tap on a card opens the hero's pages, where
/// swipes lead to the other heroes.
class CharacterRoster : public Screen<RosterScreenData> {
protected:
    void Bind() override;

private:
    /// Makes the cards smaller where the safe area is too narrow for four of them.
    void KeepFourInARow(ItemGridView& cards);

    std::vector<heroes::ICharacterPtr> _characters;
};

}  // namespace ui
