#pragma once

#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// Lists all special moves that the hero can have, beginning with those that can be won. A tap
/// shows the details.
class SpecialMovesPage : public HeroDetailsPage {
protected:
    void Bind() override;
};

}  // namespace ui
