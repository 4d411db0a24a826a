#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// Who a hero is whom a summon offers, how he fights, and whether the player has him.
class HeroOverviewPage : public HeroDetailsPage {
public:
    void PreAnimationSetup() override;
    MarbolenTween::Sequence Show(bool skipAnimation) override;

protected:
    void ShowHero(const heroes::CharacterValues& now) override;
};

}  // namespace ui
