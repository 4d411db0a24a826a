/*
 * Gathers the registration functions of the separate screen areas behind two entry points.
 * RegisterScreens hands the caller's registry to one function per area in turn and keeps no state
 * of its own, so whatever is registered depends only on the registry passed in.
 * RegisterScreenComponents takes no registry, because it adds to the engine's shared set of
 * component classes.
 */
#include "screens/Elements.h"

#include "engine/core/Template.h"
#include "screens/battlepass/Elements.h"
#include "screens/boot/Elements.h"
#include "screens/brokerage/Elements.h"
#include "screens/fightsetup/Elements.h"
#include "screens/fte/Elements.h"
#include "screens/herodetails/Elements.h"
#include "screens/heroes/Elements.h"
#include "screens/home/Elements.h"
#include "screens/home/inbox/Elements.h"
#include "screens/hud/Elements.h"
#include "screens/hud/EntityInWorld.h"
#include "screens/hud/Hud.h"
#include "screens/inventory/Elements.h"
#include "screens/leaderboards/Elements.h"
#include "screens/missions/map/Elements.h"
#include "screens/missions/rifts/Elements.h"
#include "screens/missions/select/Elements.h"
#include "screens/objectives/Elements.h"
#include "screens/prototype/Elements.h"
#include "screens/pvp/Elements.h"
#include "screens/social/Elements.h"
#include "screens/store/Elements.h"
#include "screens/summon/Elements.h"
#include "screens/system/Elements.h"
#include "screens/trials/Elements.h"
#include "toolkit/controls/Documents.h"

namespace ui {

// A new screen area needs its include above and its call here. Tests get exactly this set too,
// since ScreensTesting.h assigns this very function to TestInterface::Screens.
void RegisterScreens(toolkit::ElementRegistry& registry) {
    RegisterBattlePassElements(registry);
    RegisterBootElements(registry);
    RegisterBrokerageScreens(registry);
    RegisterFightSetupElements(registry);
    RegisterHeroCardElements(registry);
    RegisterHeroDetailsElements(registry);
    RegisterHomeElements(registry);
    RegisterHudElements(registry);
    RegisterInboxElements(registry);
    RegisterLeaderboardElements(registry);
    RegisterMissionMapElements(registry);
    RegisterMissionSelectElements(registry);
    RegisterInventoryScreens(registry);
    RegisterObjectivesElements(registry);
    RegisterPrototypeElements(registry);
    RegisterPvPElements(registry);
    RegisterRiftElements(registry);
    RegisterSocialElements(registry);
    RegisterStoreScreens(registry);
    RegisterSummonElements(registry);
    RegisterSystemElements(registry);
    RegisterTrialElements(registry);
    RegisterTutorialElements(registry);
}

// The template arguments are the whole list, so a further component class that scenes name has to
// be added to them.
void RegisterScreenComponents() {
    engine::ComponentClasses::Add<EntityInWorld, Hud, HudBottom, HudLeft, HudRight, HudTop>();
}

}  // namespace ui
