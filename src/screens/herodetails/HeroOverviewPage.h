#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// Introduces a hero offered by a summon: who the hero is, how the hero fights, and whether the
/// player owns the hero.
class HeroOverviewPage : public HeroDetailsPage {
public:
    void PreAnimationSetup() override;
    MarbolenTween::Sequence Show(bool skipAnimation) override;

protected:
    void ShowHero(const heroes::CharacterValues& now) override;
};

}  // namespace ui
