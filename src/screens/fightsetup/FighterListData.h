#pragma once

#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/heroes/HeroCardData.h"

namespace ui {

/// A team with one card for each slot, in order. A card without a hero is a free slot. The team's
/// screen and the drawer with the heroes share this object.
class FighterListData : public VisualElementData {
public:
    using Characters = std::vector<heroes::ICharacterPtr>;

    explicit FighterListData(int slots = 4, const std::string& itemClass = {});
    explicit FighterListData(const Characters& characters, const std::string& itemClass = {});

    /// Returns the team's heroes in slot order, without the free slots.
    Characters Team() const;
    /// Returns the hero in the slot, or null if the slot is free or doesn't exist.
    heroes::ICharacterPtr At(size_t slot) const;
    /// Returns the sum of the heroes' power levels.
    int Power() const;
    /// Returns the slot of the hero, or the first free slot for an empty ID. Returns -1 if there is
    /// none.
    int Find(const std::string& characterId) const;

    /// Updates the index and the roster position of each card. The first hero begins the fight.
    void Number();
    /// Fills each slot with the saved member at the same index, if that member's roster position
    /// fits the slot and the hero is still available. Other slots stay free, so a hero saved alone
    /// on the bench isn't restored.
    void Restore(const TeamMembers& members, const Characters& characters);
    /// Restores a mission's team: fills the slots from the first one on, whatever roster positions
    /// the members had.
    void RestoreInOrder(const TeamMembers& members, const Characters& characters);
    TeamMembers Members() const;

    /// Sets the prefix for the names of the cards' elements.
    void SetNamePrefix(const std::string& prefix);

    UI_PROP(HeroCards, Fighters)

private:
    void Take(HeroCardData& card, const std::string& characterId, const Characters& characters);
};
using FighterListPtr = std::shared_ptr<FighterListData>;

}  // namespace ui
