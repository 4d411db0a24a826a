#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// The hero among his four sockets, and what the runes in them give him. A tap on the bonuses of
/// their sets tells which others there are.
class HeroDetailsGearEquip : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;
};

}  // namespace ui
