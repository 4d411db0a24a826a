/*
 * Fills a grid with a button for each special move that the hero's template can equip, and opens a
 * drawer with the details when one is tapped. The moves are proxies made from gear templates, so
 * the player needn't own them. The side menu's data tells which moves can be won and which are
 * exclusive, and this decides the order, the background and the tag in the drawer.
 */
#include "screens/herodetails/SpecialMovesPage.h"

#include <algorithm>

#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "screens/herodetails/SpecialMovePreview.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"

namespace ui {

void SpecialMovesPage::Bind() {
    const auto* const data = SideMenuContentData();
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    const auto* const gears = GameUIManager::ManagerOfType<heroes::GearsManager>();
    if (!data || !heroes || !gears) return;
    std::vector<heroes::GearPtr> moves;
    for (const auto& config :
         heroes->GetEquippableGearTemplatesByCharacterTemplate("special", Hero()->TemplateID())) {
        // Templates that yield no proxy are left out, so the code below can dereference each move.
        if (auto move = gears->CreateGearProxy(config->i_d(), nullptr, 1)) {
            moves.push_back(std::move(move));
        }
    }
    // Moves that can be won come first, then exclusive ones, then those with the highest energy
    // cost.
    std::ranges::sort(moves, std::less(), [data](const heroes::GearPtr& move) {
        const auto now = move->Now();
        // Tuples compare from left to right and false sorts before true, hence the negations.
        // Costs of 3 and 1 become -3 and -1, which puts the 3 first. The name settles what is
        // still equal.
        return std::tuple(!data->SpecialMoveIds.contains(now->TemplateID),
                          !data->ExclusiveSpecialMoveIds.contains(now->TemplateID),
                          -static_cast<int>(now->Template->energy_cost()), now->Presentable.Name);
    });
    Element& list = MustQ(*this, "grid-content");
    for (const heroes::GearPtr& move : moves) {
        const bool isExclusive = data->ExclusiveSpecialMoveIds.contains(move->Now()->TemplateID);
        auto& button = AddInstance<SpecialMovePreviewButton>(list);
        button.SetData(move);
        button.SetExclusiveBackground(isExclusive);
        // Copies the pointer, since `move` refers to an element of a local vector that is gone by
        // the time of a tap.
        button.SelectedCallback = [move, hero = Hero(), isExclusive] {
            ScreenManager::Instance()->ShowOverlay<SideDrawerCustom>(
                SideDrawerSpecialMovePreviewBuilder::Build(move, hero, isExclusive));
        };
    }
    HeroDetailsPage::Bind();
}

}  // namespace ui
