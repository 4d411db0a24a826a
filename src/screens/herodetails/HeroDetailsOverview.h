#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// Shows who the hero is, with stats and level, and marks the hero as seen.
class HeroDetailsOverview : public HeroDetailsPage {
protected:
    void ShowHero(const heroes::CharacterValues& now) override;
};

}  // namespace ui
