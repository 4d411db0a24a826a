/*
 * Extends the confirmation dialog with item cards and an optional quantity selector, whose steps
 * change the quantity in the shared data.
 */
#include "ui/modals/ModalItemConfirmation.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

void ModalItemConfirmation::OnInit() {
    ModalConfirmation::OnInit();
    const auto data = std::dynamic_pointer_cast<ModalItemConfirmationScreenData>(Data());
    if (!data) return;
    ShowRewards(Q("itemContainer"), data->Items, true);
    auto* const selector = Q<MinMaxSelector>();
    // The container appears only if the data asks for it and the layout really has a selector.
    SetVisible(Q("selectorContainer"), data->ShowSelector && selector);
    if (!selector) return;
    selector->SetMin(0);
    selector->SetMax(data->Quantity.value_or(0));
    selector->SetAmount(0);
    selector->SelectorButtonCallback = [selector, data](int step) {
        // Counts what can still be added: from 5, a step of 2 leaves 3, and a step of -1 then
        // gives 4. The selector's maximum stays at the initial quantity.
        if (data->Quantity) *data->Quantity -= step;
        selector->UpdateAmount(step);
        if (data->OnSelectorClicked) data->OnSelectorClicked(step);
    };
}

}  // namespace ui
