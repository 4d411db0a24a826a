#pragma once

#include "heroes/gears/GearWithState.h"
#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// Shows the hero between the four sockets, and the effects of the runes in them. A tap on a socket
/// opens the runes that fit. A tap on the set bonuses lists all bonuses of those sets.
class HeroDetailsGearEquip : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    void ChangeRunes(const char* socket, const heroes::GearPtr& rune);
};

}  // namespace ui
