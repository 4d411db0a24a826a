/*
 * Adds the battle pass's elements to the registry it is given: screens, cards, columns, labels and
 * the modal for buying levels. It makes a single call and keeps nothing, so a new element type of
 * the battle pass joins by entering that list.
 */
#include "screens/battlepass/Elements.h"

#include "screens/battlepass/BattlePassButton.h"
#include "screens/battlepass/BattlePassObjectivesScreen.h"
#include "screens/battlepass/BattlePassScreen.h"
#include "screens/battlepass/BattlePassSeasonDetails.h"
#include "screens/battlepass/BattlePassSideMenu.h"
#include "screens/battlepass/ModalUnlockLevels.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterBattlePassElements(toolkit::ElementRegistry& registry) {
    registry
        .Add<BattlePassButton, BattlePassCard, BattlePassColumn, BattlePassDuration,
             BattlePassLevel, BattlePassObjectivesScreen, BattlePassProgressBar, BattlePassScreen,
             BattlePassSeasonDetails, BattlePassSideMenu, ModalUnlockLevels, ObjectivesScreenRow>();
}

}  // namespace ui
