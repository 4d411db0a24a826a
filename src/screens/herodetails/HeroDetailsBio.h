#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// The hero's story, and the way to look at him alone.
class HeroDetailsBio : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;
};

}  // namespace ui
