#include "screens/pvp/PvPSearchModal.h"

#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/Loaders.h"

namespace ui {

PvPSearchModalData::PvPSearchModalData() {
    Title = DuelsStrings::SearchingTitle;
    Description = DuelsStrings::SearchingDescription;
    IncludeCloseButton = false;
    // As the button does: the search goes on until the server has been told.
    OnCancelClicked = [] { GameUIManager::SendUIMessage(CancelMatchMakingMessage()); };
    OnBackOverride = [] {};
    IsInSnapshots = false;  // the hub opens it where there is a search
}

void PvPSearchModal::OnInit() {
    ModalConfirmation::OnInit();
    if (auto* const loader = Q<ScreenLoader>("ScreenLoader")) loader->SetLabel("");
}

}  // namespace ui
