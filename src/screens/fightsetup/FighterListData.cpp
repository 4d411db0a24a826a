/*
 * Keeps a team as a row of cards, in which a card with a null hero is a free slot. The
 * constructors make the cards; Restore and RestoreInOrder then change only the heroes on them,
 * through Take, and Members turns the row back into a form that can be saved. Take leaves the
 * index, position and selection flags alone, so these are current only after Number has run.
 */
#include "screens/fightsetup/FighterListData.h"

#include <algorithm>

#include "ui/core/utils/RosterUtils.h"

namespace ui {

// A vector made from a count holds that many null heroes, so each becomes a free slot. A negative
// count is raised to 0, since it would turn into a huge unsigned size.
FighterListData::FighterListData(int slots, const std::string& itemClass)
    : FighterListData(Characters(std::max(0, slots)), itemClass) {}

FighterListData::FighterListData(const Characters& characters, const std::string& itemClass) {
    HeroCards cards;
    for (const heroes::ICharacterPtr& character : characters) {
        cards.push_back(std::make_shared<HeroCardData>(character));
        cards.back()->SetItemClassName(itemClass);
    }
    SetFighters(std::move(cards));
}

FighterListData::Characters FighterListData::Team() const {
    Characters team;
    for (const HeroCardDataPtr& card : Fighters()) {
        if (card->Character()) team.push_back(card->Character());
    }
    return team;
}

heroes::ICharacterPtr FighterListData::At(size_t slot) const {
    return slot < Fighters().size() ? Fighters()[slot]->Character() : nullptr;
}

int FighterListData::Power() const {
    int power = 0;
    for (const heroes::ICharacterPtr& character : Team()) power += character->PowerLevel();
    return power;
}

// A free card counts as having the ID "", which is why an empty ID finds the first free slot. With
// A, free, B in the row, "" gives 1 and B's ID gives 2.
int FighterListData::Find(const std::string& characterId) const {
    const auto found = std::ranges::find_if(Fighters(), [&](const HeroCardDataPtr& card) {
        return (card->Character() ? card->Character()->ID() : "") == characterId;
    });
    return found == Fighters().end() ? -1 : static_cast<int>(found - Fighters().begin());
}

void FighterListData::Number() {
    // In a full team this is -1, which equals no slot, so no card is marked as next.
    const int next = Find("");
    for (size_t slot = 0; slot < Fighters().size(); ++slot) {
        HeroCardData& card = *Fighters()[slot];
        card.SetItemSelectedIndex(static_cast<int>(slot));
        card.SetRosterPosition(slot == 0 ? RosterPosition::Main : RosterPosition::Bench);
        card.SetIsItemSelected(card.Character() != nullptr);
        card.SetIsNext(static_cast<int>(slot) == next);
    }
}

void FighterListData::Take(HeroCardData& card, const std::string& characterId,
                           const Characters& characters) {
    const auto hero = std::ranges::find_if(characters, [&](const heroes::ICharacterPtr& character) {
        return character->ID() == characterId && !RosterUtils::IsKillswitched(character);
    });
    // An unknown or killswitched hero clears the card, so the previous hero doesn't stay in it.
    card.SetCharacter(hero == characters.end() ? nullptr : *hero);
}

void FighterListData::Restore(const TeamMembers& members, const Characters& characters) {
    // The positions must be set before the loop compares them with the saved ones. The second
    // call, after the loop, updates the flags that depend on the heroes.
    Number();
    for (size_t slot = 0; slot < Fighters().size(); ++slot) {
        HeroCardData& card = *Fighters()[slot];
        const bool isItsPlace =
            slot < members.size() && members[slot].RosterPosition == card.RosterPosition();
        Take(card, isItsPlace ? members[slot].CharacterId : "", characters);
    }
    Number();
}

void FighterListData::RestoreInOrder(const TeamMembers& members, const Characters& characters) {
    // The shorter of the two lists sets the limit. With 4 slots and 2 members, slots 2 and 3
    // aren't touched.
    for (size_t slot = 0; slot < std::min(Fighters().size(), members.size()); ++slot) {
        Take(*Fighters()[slot], members[slot].CharacterId, characters);
    }
}

TeamMembers FighterListData::Members() const {
    TeamMembers members;
    // Free slots are saved too, with an empty ID, because Restore matches members to slots by
    // index.
    for (const HeroCardDataPtr& card : Fighters()) {
        members.push_back(
            {card->Character() ? card->Character()->ID() : "", card->RosterPosition()});
    }
    return members;
}

void FighterListData::SetNamePrefix(const std::string& prefix) {
    for (const HeroCardDataPtr& card : Fighters()) card->SetItemVisualElementNamePrefix(prefix);
}

}  // namespace ui
