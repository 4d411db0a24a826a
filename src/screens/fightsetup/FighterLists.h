#pragma once

#include "screens/fightsetup/FighterListData.h"
#include "screens/heroes/HeroCardHolders.h"
#include "ui/foundation/items/SelectionContainers.h"

namespace ui {

/// Shows a `FighterListData`, and reports which of its slots the player taps.
class FighterListContainer : public ItemViewSingleSelectionContainer {
protected:
    explicit FighterListContainer(const char* viewName)
        : ItemViewSingleSelectionContainer(viewName) {}
    void Bind() override;
};

/// A team in a row.
class FighterList : public FighterListContainer {
public:
    FighterList() : FighterListContainer("fighter-list__list") {}
};

/// A team in a column, beside the controls that act on it.
class FighterListVertical : public FighterListContainer {
public:
    FighterListVertical() : FighterListContainer("fighter-list__list") {}
};

/// The two heroes of one side in a fight.
class MatchScreenDuo : public FighterListContainer {
public:
    MatchScreenDuo() : FighterListContainer("match-screen-duo__list") {}
};

/// A slot in a team.
class FighterSlot : public HeroCardHolder<GridHeroCard> {
public:
    FighterSlot() : HeroCardHolder("fighter-slot_hero") {}
};

/// A `FighterSlot` with the tall layout, which its document defines.
class TallFighterSlot : public FighterSlot {};

}  // namespace ui
