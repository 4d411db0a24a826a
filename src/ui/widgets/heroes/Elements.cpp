#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/heroes/HeroCardFrame.h"
#include "ui/widgets/heroes/HeroPictures.h"
#include "ui/widgets/heroes/LevelBadge.h"

namespace ui {

void RegisterHeroElements(toolkit::ElementRegistry& registry) {
    registry.Add<HeroCard, HeroCardFrame, HeroLogo, HeroPortrait, LevelBadge>();
}

}  // namespace ui
