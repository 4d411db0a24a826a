#pragma once

#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/heroes/HeroCardData.h"

namespace ui {

/// A team: a card for each of its places, in their order; one without a hero is free. Its screen
/// and the drawer with the heroes share it.
class FighterListData : public VisualElementData {
public:
    using Characters = std::vector<heroes::ICharacterPtr>;

    explicit FighterListData(int slots = 4, const std::string& itemClass = {});
    explicit FighterListData(const Characters& characters, const std::string& itemClass = {});

    /// The heroes that are there, in order.
    Characters Team() const;
    /// That of the place; null where it is free or missing.
    heroes::ICharacterPtr At(size_t slot) const;
    /// What they are worth together.
    int Power() const;
    /// The place that has the hero, or the first free one for an empty id; -1 for none.
    int Find(const std::string& characterId) const;

    /// Tells each card its place: the first begins the fight.
    void Number();
    /// Each place gets the remembered hero whose position is its own, if the player may still take
    /// that one, or else stays free. That leaves no hero on the bench alone.
    void Restore(const TeamMembers& members, const Characters& characters);
    /// The same for a mission's team: it closes its gaps, and keeps the members' positions.
    void RestoreInOrder(const TeamMembers& members, const Characters& characters);
    TeamMembers Members() const;

    /// A prefix for the names of the cards' elements.
    void SetNamePrefix(const std::string& prefix);

    UI_PROP(HeroCards, Fighters)

private:
    void Take(HeroCardData& card, const std::string& characterId, const Characters& characters);
};
using FighterListPtr = std::shared_ptr<FighterListData>;

}  // namespace ui
