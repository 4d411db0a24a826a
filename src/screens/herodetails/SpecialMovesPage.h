#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// All special moves that the hero can have, those first that can be won. A tap tells more.
class SpecialMovesPage : public HeroDetailsPage {
protected:
    void Bind() override;
};

}  // namespace ui
