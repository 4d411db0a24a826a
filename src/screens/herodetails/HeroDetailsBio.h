#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// Tells the hero's story, and has a button for viewing the hero alone.
class HeroDetailsBio : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;
};

}  // namespace ui
