/*
 * Adds the element types of the prototype screens to a toolkit registry in one call.
 */
#include "screens/prototype/Elements.h"

#include "screens/prototype/FormControls.h"
#include "screens/prototype/GreyboxBars.h"
#include "screens/prototype/GreyboxButtons.h"
#include "screens/prototype/GreyboxHud.h"
#include "screens/prototype/GreyboxPanels.h"
#include "toolkit/controls/Documents.h"

namespace ui {

// Lists the concrete types only: GreyboxButton and AbilityButton, which serve as bases, are left
// out, while their derived buttons each have an entry.
void RegisterPrototypeElements(toolkit::ElementRegistry& registry) {
    registry
        .Add<AIToggle, EnemyAbility, GreyboxButtonIcon, GreyboxButtonSolid,
             GreyboxHeroPanelPortrait, GreyboxModal, GreyboxPauseMenu, GreyboxScrim,
             GreyboxSettingsPanel, GreyboxSlider, GreyboxTooltip, GreyboxTooltipButton, HealthBar,
             HeroInspect, Modal, PrimarySpecialAbility, ProgressBar, ResourceBadge,
             SecondarySpecialAbility, UIChipSelector, UIDropdown, UIRadio, UISlider, UIToggle>();
}

}  // namespace ui
