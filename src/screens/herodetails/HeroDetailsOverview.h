#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// Who the hero is, how strong, and how far he has come. Whoever looks at it has seen him.
class HeroDetailsOverview : public HeroDetailsPage {
protected:
    void ShowHero(const heroes::CharacterValues& now) override;
};

}  // namespace ui
