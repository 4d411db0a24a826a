/*
 * Makes the prototype's greybox panels, bars, buttons, HUD parts and form controls known to the
 * toolkit's element registry in one call.
 */
#include "ui/prototype/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/prototype/FormControls.h"
#include "ui/prototype/GreyboxBars.h"
#include "ui/prototype/GreyboxButtons.h"
#include "ui/prototype/GreyboxHud.h"
#include "ui/prototype/GreyboxPanels.h"

namespace ui {

// No element is created here, as the types are passed as template arguments. A new prototype
// element needs its header included above and its type in this list.
void RegisterPrototypeElements(toolkit::ElementRegistry& registry) {
    registry
        .Add<AIToggle, EnemyAbility, GreyboxButtonIcon, GreyboxButtonSolid,
             GreyboxHeroPanelPortrait, GreyboxModal, GreyboxPauseMenu, GreyboxScrim,
             GreyboxSettingsPanel, GreyboxSlider, GreyboxTooltip, GreyboxTooltipButton, HealthBar,
             HeroInspect, Modal, PrimarySpecialAbility, ProgressBar, ResourceBadge,
             SecondarySpecialAbility, UIChipSelector, UIDropdown, UIRadio, UISlider, UIToggle>();
}

}  // namespace ui
