/*
 * Registers the element types of the PvP screens, modals and widgets with the given registry in a
 * single call.
 */
#include "screens/pvp/Elements.h"

#include "screens/pvp/DuelFighterSelectScreen.h"
#include "screens/pvp/GameInfo.h"
#include "screens/pvp/GameModeDetailsModal.h"
#include "screens/pvp/GameModeRules.h"
#include "screens/pvp/LobbyWidgets.h"
#include "screens/pvp/PvPGameModeSelectionOverlay.h"
#include "screens/pvp/PvPGameModeSubScreenDuels.h"
#include "screens/pvp/PvPGameModeSubScreenNonDuels.h"
#include "screens/pvp/PvPHubScreen.h"
#include "screens/pvp/PvPMatchModal.h"
#include "screens/pvp/PvPSearchModal.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterPvPElements(toolkit::ElementRegistry& registry) {
    // The types are template arguments, so a new element needs both an entry here and its header
    // among the includes above.
    registry.Add<DuelFighterSelectScreen, GameInfo, GameModeDetailsModal, GameModeDetailsView,
                 GameModeRulesDisplay, GameModeRulesItem, LobbyPlayerWidget, LobbyPowerWidget,
                 PvPGameModeSelectionOverlay, PvPGameModeSubScreenDuels,
                 PvPGameModeSubScreenNonDuels, PvPHubScreen, PvPMatchModal, PvPSearchModal>();
}

}  // namespace ui
