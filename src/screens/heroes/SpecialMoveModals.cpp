#include "screens/heroes/SpecialMoveModals.h"

#include "heroes/roster/CharactersManager.h"
#include "screens/heroes/HeroCardGrid.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"

namespace ui {

bool SpecialMoveDetailsModal::OnDataSourceChanged(SpecialMoveDetailsModalData* data) {
    if (data && data->SpecialMove) {
        MustQ<SpecialMoveElement>(*this).SetData(data->SpecialMove);
        const auto details = std::make_shared<SpecialMoveDetailsData>();
        details->SetSpecialMove(data->SpecialMove);
        MustQ<SpecialMoveDetails>(*this).SetDataSource(details);
    }
    return DialogWithCloseTemplate::OnDataSourceChanged(data);
}

bool SpecialMoveTokenDetailsModal::OnDataSourceChanged(SpecialMoveTokenDetailsModalData* data) {
    const auto* const manager = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    std::vector<heroes::ICharacterPtr> heroes;
    if (data && manager) {
        for (const auto& [hero, asset] : manager->GetSpecialMovesForToken(data->SpecialMoveToken)) {
            const auto shown = manager->CreateCharacterProxy(hero, "", {1, 1, 0});
            if (heroes.empty()) {
                const auto move = shown->GetSpecialMove(asset->special_move_i_d());
                WriteText(*this, "special-move-token-details__name", move->Name());
                WriteText(*this, "special-move-token-details__description", move->Description());
            }
            heroes.push_back(shown);
        }
    }
    const auto grid = std::make_shared<HeroCardGridData>();
    grid->SetCharacters(base::Constant(std::move(heroes)));
    MustQ<HeroCardGrid>(*this).SetDataSource(grid);
    return DialogWithCloseTemplate::OnDataSourceChanged(data);
}

}  // namespace ui
