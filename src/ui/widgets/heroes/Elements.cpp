/*
 * Makes the hero widgets known to the toolkit by adding them to the element registry it is given,
 * all in one call.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/heroes/HeroCardFrame.h"
#include "ui/widgets/heroes/HeroCardSlot.h"
#include "ui/widgets/heroes/HeroCardVariants.h"
#include "ui/widgets/heroes/HeroLevel.h"
#include "ui/widgets/heroes/HeroPictures.h"
#include "ui/widgets/heroes/LevelBadge.h"
#include "ui/widgets/heroes/LevelProgress.h"
#include "ui/widgets/heroes/OversurgeLabel.h"
#include "ui/widgets/heroes/Requirements.h"
#include "ui/widgets/heroes/VSPowerBar.h"

namespace ui {

void RegisterHeroElements(toolkit::ElementRegistry& registry) {
    // Add takes the widgets as template arguments, so a new one needs both its header above and
    // its name in this list. The order of the names follows no rule that other code here relies
    // on.
    registry
        .Add<CostBadge, CostumeCardButton, EquipBadge, GenericEmptySlot, HeroCard,
             HeroCardEmptySlot, HeroCardFrame, HeroCardLarge, HeroCardMask, HeroCardMini,
             HeroCardScrollHolder, HeroCardSlot, HeroLevel, HeroLevelWithDetails, HeroLogo,
             ItemRequirement, LevelIndicator, LevelProgressBar, LevelRequirement, MaterialButton,
             HeroPortrait, LevelBadge, OversurgeLabel, VSPowerBar, VariableBadge>();
}

}  // namespace ui
