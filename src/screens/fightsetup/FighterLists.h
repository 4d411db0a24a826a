#pragma once

#include "screens/fightsetup/FighterListData.h"
#include "screens/heroes/HeroCardHolders.h"
#include "ui/foundation/items/SelectionContainers.h"

namespace ui {

/// Shows a `FighterListData`, and tells which of its places the player taps.
class FighterListContainer : public ItemViewSingleSelectionContainer {
protected:
    explicit FighterListContainer(const char* viewName)
        : ItemViewSingleSelectionContainer(viewName) {}
    void Bind() override;
};

/// A team side by side.
class FighterList : public FighterListContainer {
public:
    FighterList() : FighterListContainer("fighter-list__list") {}
};

/// A team at the side of what is done to it.
class FighterListVertical : public FighterListContainer {
public:
    FighterListVertical() : FighterListContainer("fighter-list__list") {}
};

/// The two who fight.
class MatchScreenDuo : public FighterListContainer {
public:
    MatchScreenDuo() : FighterListContainer("match-screen-duo__list") {}
};

/// A place in a team.
class FighterSlot : public HeroCardHolder<GridHeroCard> {
public:
    FighterSlot() : HeroCardHolder("fighter-slot_hero") {}
};

/// The same in a document that gives it the tall look.
class TallFighterSlot : public FighterSlot {};

}  // namespace ui
