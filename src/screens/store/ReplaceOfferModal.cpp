/*
 * Shows the pinned offer beside its replacement and reports the player's confirmation through the
 * callback in the screen data. All of the setup happens once in OnInit.
 */
#include "screens/store/ReplaceOfferModal.h"

#include "screens/store/OfferCard.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

void ReplaceOfferModal::OnInit() {
    SwapModal::OnInit();
    SetTitle(StoreStrings::ReplaceOfferTitle);
    SetDescription(StoreStrings::ReplaceOfferDesc);
    const auto data = std::dynamic_pointer_cast<ReplaceOfferModalData>(Data());
    // With data of another type only the title and description are set.
    if (!data) return;
    MustQFromInstance<StandardButton>(*this, "confirm-button")
        .SetUp(
            StandardButtonStyle::Primary,
            StringUtils::ToUpper(std::string(CommonStrings::ConfirmText)),
            [this, data] {
                // The lambda shares ownership of the data, so the callback stays valid until the
                // press. It runs before the modal closes.
                if (data->ConfirmCallback) data->ConfirmCallback();
                Close();
            },
            StandardButtonSize::Medium);
    Element* const containers[] = {LeftContainer(), RightContainer()};
    // Stops at the shorter of the two lists: a third item is ignored, and a single one leaves the
    // right container untouched.
    for (size_t i = 0; i < data->Items.size() && i < std::size(containers); ++i) {
        if (!containers[i]) continue;
        containers[i]->Clear();
        AddOfferCard(*containers[i], data->Items[i]);
    }
}

}  // namespace ui
