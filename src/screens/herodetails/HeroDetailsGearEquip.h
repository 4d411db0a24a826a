#pragma once

#include "heroes/gears/GearWithState.h"
#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// The hero among his four sockets, and what the runes in them give him. A tap on one of them leads
/// to the runes that fit; a tap on the bonuses of their sets tells which others there are.
class HeroDetailsGearEquip : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    void ChangeRunes(const char* socket, const heroes::GearPtr& rune);
};

}  // namespace ui
