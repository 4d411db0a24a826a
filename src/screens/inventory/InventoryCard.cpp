#include "screens/inventory/InventoryCard.h"

#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "toolkit/look/Documents.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/inventory/InventoryItem.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"

namespace ui {

namespace {

/// Empty where none of the player's heroes wears it.
std::string WearersIcon(const InventoryThing& thing) {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    const auto wearer =
        heroes && thing.IsWorn() ? heroes->TryGetCharacter(thing.Now->Equip.EquipId) : nullptr;
    return wearer ? wearer->Template()->presentable().icon() : "";
}

}  // namespace

void InventoryCard::Bind() {
    auto& card = MustQ<InventoryItem>(*this);
    RegisterPropertyChangeCallback("Amount", [&card](InventoryCardData& data) {
        if (data.Thing.Gear) {
            card.SetDataForInventory(data.Thing.Gear);
        } else {
            card.SetDataForInventory(data.Thing.Item);
            card.SetQuantityTo(data.Amount());
        }
        card.SetBind(WearersIcon(data.Thing));
    });
    RegisterPropertyChangeCallback("HasCheckbox", [&card](InventoryCardData& data) {
        card.SetHasCheckbox(data.HasCheckbox());
    });
    RegisterPropertyChangeCallback(
        "IsChecked", [&card](InventoryCardData& data) { card.SetChecked(data.IsChecked()); });
}

void InventoryMoveCard::Bind() {
    auto& move = MustQ<SpecialMoveButton>(*this);
    RegisterPropertyChangeCallback("Amount", [&move](InventoryCardData& data) {
        move.SetState(SpecialMoveButtonState::Normal);
        move.SetData(data.Thing.Gear, true);
    });
    RegisterPropertyChangeCallback("HasCheckbox", [&move](InventoryCardData& data) {
        move.SetHasStatusBox(data.HasCheckbox());
    });
    RegisterPropertyChangeCallback("IsChecked", [&move](InventoryCardData& data) {
        move.SetStatus(data.IsChecked() ? SpecialMoveStatus::Checked : SpecialMoveStatus::Empty);
    });
    RegisterPropertyChangeCallback("IsItemSelected", [&move](InventoryCardData& data) {
        move.SetSelected(data.IsItemSelected());
    });
}

toolkit::ElementPtr MakeInventoryCard(InventoryThing thing) {
    const bool isMove = thing.Unit.Category == InventoryUnitCategory::SpecialMove;
    const auto instance = UserInterface::Current().Documents().Instantiate(
        isMove ? "InventoryMoveCard" : "InventoryCard");
    VisualElementFromTemplate(instance.get())
        ->SetDataSource(std::make_shared<InventoryCardData>(std::move(thing)));
    return instance;
}

}  // namespace ui
