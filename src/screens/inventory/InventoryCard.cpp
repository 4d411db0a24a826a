/*
 * Connects the data of an inventory card to the widget that draws it. `MakeInventoryCard` chooses
 * the document by category and gives its element a data object. The `Bind` methods register
 * callbacks that copy one property each to the widget, except that the one for the amount also
 * fills in the thing itself.
 */
#include "screens/inventory/InventoryCard.h"

#include "heroes/schemas/Characters.h"
#include "toolkit/controls/Documents.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/inventory/InventoryItem.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"

namespace ui {

void InventoryCard::Bind() {
    auto& card = MustQ<InventoryItem>(*this);
    // `Thing` is const and has no change callback of its own, so everything that depends on it is
    // set together with the amount.
    RegisterPropertyChangeCallback("Amount", [&card](InventoryCardData& data) {
        if (data.Thing.Gear) {
            card.SetDataForInventory(data.Thing.Gear);
        } else {
            card.SetDataForInventory(data.Thing.Item);
            // This is the amount on this card, not the item's total: 250 items with a maximum of
            // 100 make cards of 100, 100 and 50.
            card.SetQuantityTo(data.Amount());
        }
        const auto wearer = data.Thing.Wearer();
        card.SetBind(wearer ? wearer->Template()->presentable().icon() : "");
    });
    RegisterPropertyChangeCallback("HasCheckbox", [&card](InventoryCardData& data) {
        card.SetHasCheckbox(data.HasCheckbox());
    });
    RegisterPropertyChangeCallback(
        "IsChecked", [&card](InventoryCardData& data) { card.SetChecked(data.IsChecked()); });
}

void InventoryMoveCard::Bind() {
    auto& move = MustQ<SpecialMoveButton>(*this);
    // A move shows no quantity. The amount's callback only serves to fill in the gear.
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
    RegisterPropertyChangeCallback(
        "IsEnabled", [&move](InventoryCardData& data) { move.SetIsEnabled(data.IsEnabled()); });
    RegisterPropertyChangeCallback("IsItemSelected", [&move](InventoryCardData& data) {
        move.SetSelected(data.IsItemSelected());
    });
}

toolkit::ElementPtr MakeInventoryCard(const InventoryThing& thing) {
    const bool isMove = thing.Unit.Category == InventoryUnitCategory::SpecialMove;
    const auto instance = UserInterface::Current().Documents().Instantiate(
        isMove ? "InventoryMoveCard" : "InventoryCard");
    // The card starts with the unit's whole amount. Splitting into stacks is up to code that
    // creates the card data itself, as `InventoryPanel` does.
    VisualElementFromTemplate(instance.get())
        ->SetDataSource(std::make_shared<InventoryCardData>(thing, thing.Unit.Amount));
    return instance;
}

}  // namespace ui
