/*
 * Fills a confirmation modal with the texts and callbacks for an opponent search: cancelling sends
 * CancelMatchMakingMessage, and the back action runs OnCancel.
 */
#include "screens/pvp/PvPSearchModal.h"

#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/Loaders.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

PvPSearchModalData::PvPSearchModalData() {
    Title = DuelsStrings::SearchingTitle;
    Description = DuelsStrings::SearchingDescription;
    IncludeCloseButton = false;
    OnCancelClicked = [] { GameUIManager::SendUIMessage(CancelMatchMakingMessage()); };
    IsInSnapshots = false;  // the hub opens the modal again if a search is running
}

void PvPSearchModal::OnInit() {
    ModalConfirmation::OnInit();
    // The data holds this callback, so WhileAlive stops it from reaching a modal that is gone.
    Data()->OnBackOverride = WhileAlive(*this, [this] { OnCancel(); });
    if (auto* const loader = Q<ScreenLoader>("ScreenLoader")) loader->SetLabel("");
}

}  // namespace ui
