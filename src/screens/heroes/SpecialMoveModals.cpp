/*
 * Fills two dialogs about special moves when their data arrives. The first passes a finished move
 * on to its widgets; the second starts from a token's ID and looks up the move's texts and the
 * heroes through the CharactersManager. Both end by handing the data to the base dialog and
 * returning its answer.
 */
#include "screens/heroes/SpecialMoveModals.h"

#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "screens/heroes/HeroCardGrid.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"

namespace ui {

bool SpecialMoveDetailsModal::OnDataSourceChanged(SpecialMoveDetailsModalData* data) {
    // Without a move, the widgets are left as they are, but the base class is still told.
    if (data && data->SpecialMove) {
        MustQ<SpecialMoveElement>(*this).SetData(data->SpecialMove);
        const auto details = std::make_shared<SpecialMoveDetailsData>();
        details->SetSpecialMove(data->SpecialMove);
        MustQ<SpecialMoveDetails>(*this).SetDataSource(details);
    }
    return DialogWithCloseTemplate::OnDataSourceChanged(data);
}

bool SpecialMoveTokenDetailsModal::OnDataSourceChanged(SpecialMoveTokenDetailsModalData* data) {
    namespace common = trov::assets::characters::common;
    const auto* const manager = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    std::vector<heroes::ICharacterPtr> heroes;
    if (data && manager) {
        for (const auto& [hero, asset] : manager->GetSpecialMovesForToken(data->SpecialMoveToken)) {
            // The list is empty only in the first pass, so the texts are written once, from the
            // first hero's asset. This check must stay before the push_back.
            if (heroes.empty()) {
                WriteText(*this, "special-move-token-details__name", common::Name(*asset));
                WriteText(*this, "special-move-token-details__description",
                          common::Description(*asset));
            }
            heroes.push_back(manager->CreateCharacterProxy(hero, "", {1, 1, 0}));
        }
    }
    // The grid gets new data even if no hero was found, so that it doesn't go on showing earlier
    // heroes.
    const auto grid = std::make_shared<HeroCardGridData>();
    grid->SetCharacters(base::Constant(std::move(heroes)));
    MustQ<HeroCardGrid>(*this).SetDataSource(grid);
    return DialogWithCloseTemplate::OnDataSourceChanged(data);
}

}  // namespace ui
