/*
 * Registers the element types of the display shown during fights, including its meters, callouts
 * and pause menu, and then the look that belongs to them.
 */
#include "ui/hud/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/hud/AbilityMeter.h"
#include "ui/hud/AbilityPanel.h"
#include "ui/hud/Callouts.h"
#include "ui/hud/DamageNumber.h"
#include "ui/hud/FightCountdown2.h"
#include "ui/hud/ForwardHud.h"
#include "ui/hud/GaugeElement.h"
#include "ui/hud/HeroPanel.h"
#include "ui/hud/HeroPanelPortrait.h"
#include "ui/hud/HudLook.h"
#include "ui/hud/HudStateManager.h"
#include "ui/hud/InWorldHud.h"
#include "ui/hud/Meters.h"
#include "ui/hud/PauseMenu.h"
#include "ui/hud/StatusBadges.h"
#include "ui/hud/StatusCallouts.h"

namespace ui {

void RegisterHudElements(toolkit::ElementRegistry& registry) {
    // Several types, such as `MatchTimer` and `ForfeitScreen`, have no header of their own name
    // and come with the headers of others. A new type in an existing header therefore changes no
    // include, but still needs its entry in this list.
    registry.Add<AbilityMeter, AbilityMeterAmmoPip, ComboCalloutElement, DamageLayer, DamageNumber,
                 EnemyPanel, EnemySpecialAbilityButton, EnergyMeter, FightCountdown,
                 FightCountdown2, FightCountdownTester, ForwardHud, GaugeElement, GaugePipElement,
                 GameplayAffirmationElement, HealthMeter, HealthMeterMini, HeroPanel,
                 HeroPanelPortrait, HitCounterElement, InWorldHud, MatchTimer, ForfeitScreen,
                 PauseMenu, PauseMenuSettingsTabContent, SpecialAbilityButton,
                 SpecialAbilityButtonBadge, SpecialAbilityPanel, StatusBadgeElement,
                 StatusBadgeGrid, StatusCalloutElement, StatusCalloutGroupElement>();
    // This isn't an element type and takes no registry, so it can't be part of the list above.
    HudLook::Register();
}

}  // namespace ui
