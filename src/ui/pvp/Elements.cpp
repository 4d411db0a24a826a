/*
 * Makes the elements of the PvP screens, such as the hub, the lobby widgets and the match and
 * search modals, known to the toolkit's element registry.
 */
#include "ui/pvp/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/pvp/DuelFighterSelectScreen.h"
#include "ui/pvp/GameInfo.h"
#include "ui/pvp/GameModeDetailsModal.h"
#include "ui/pvp/GameModeRules.h"
#include "ui/pvp/LobbyWidgets.h"
#include "ui/pvp/PvPGameModeSelectionOverlay.h"
#include "ui/pvp/PvPGameModeSubScreenNonDuels.h"
#include "ui/pvp/PvPHubScreen.h"
#include "ui/pvp/PvPMatchModal.h"
#include "ui/pvp/PvPSearchModal.h"

namespace ui {

// Only types are passed and no element is created. The order is alphabetical, and a new PvP
// element has to be added here along with its header.
void RegisterPvPElements(toolkit::ElementRegistry& registry) {
    registry.Add<DuelFighterSelectScreen, GameInfo, GameModeDetailsModal, GameModeDetailsView,
                 GameModeRulesDisplay, GameModeRulesItem, LobbyPlayerWidget, LobbyPowerWidget,
                 PvPGameModeSelectionOverlay, PvPGameModeSubScreenNonDuels, PvPHubScreen,
                 PvPMatchModal, PvPSearchModal>();
}

}  // namespace ui
