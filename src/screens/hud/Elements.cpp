/*
 * Hands the HUD's element classes to the toolkit's registry as template arguments of one call,
 * then lets HudLook do its own registration. No element is created here, only types are passed on.
 */
#include "screens/hud/Elements.h"

#include "screens/hud/AbilityMeter.h"
#include "screens/hud/AbilityPanel.h"
#include "screens/hud/Callouts.h"
#include "screens/hud/DamageNumber.h"
#include "screens/hud/FightCountdown2.h"
#include "screens/hud/ForwardHud.h"
#include "screens/hud/GaugeElement.h"
#include "screens/hud/HeroPanel.h"
#include "screens/hud/HeroPanelPortrait.h"
#include "screens/hud/HudLook.h"
#include "screens/hud/HudStateManager.h"
#include "screens/hud/InWorldHud.h"
#include "screens/hud/Meters.h"
#include "screens/hud/PauseMenu.h"
#include "screens/hud/StatusBadges.h"
#include "screens/hud/StatusCallouts.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterHudElements(toolkit::ElementRegistry& registry) {
    // A new HUD element class has to be named in this list and its header included above, because
    // the call needs the complete type.
    registry.Add<AbilityMeter, AbilityMeterAmmoPip, ComboCalloutElement, DamageLayer, DamageNumber,
                 EnemyPanel, EnemySpecialAbilityButton, EnergyMeter, FightCountdown,
                 FightCountdown2, FightCountdownTester, ForwardHud, GaugeElement, GaugePipElement,
                 GameplayAffirmationElement, HealthMeter, HealthMeterMini, HeroPanel,
                 HeroPanelPortrait, HitCounterElement, InWorldHud, MatchTimer, ForfeitScreen,
                 PauseMenu, PauseMenuSettingsTabContent, SpecialAbilityButton,
                 SpecialAbilityButtonBadge, SpecialAbilityPanel, StatusBadgeElement,
                 StatusBadgeGrid, StatusCalloutElement, StatusCalloutGroupElement>();
    // HudLook takes no registry, so it can't be part of the list above and needs this separate
    // call.
    HudLook::Register();
}

}  // namespace ui
