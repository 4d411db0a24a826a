#pragma once

#include "screens/store/StoreListItem.h"
#include "ui/modals/SwapModal.h"

namespace ui {

struct ReplaceOfferModalData : ModalBaseScreenData {
    StoreListItems Items;  ///< the two offers, the left one first
    std::function<void()> ConfirmCallback;
};

/// Asks whether another offer is to be pinned, and shows both. The `StandardButton` of
/// "confirm-button" says yes.
class ReplaceOfferModal : public SwapModal {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<ReplaceOfferModalData>(); }

protected:
    void OnInit() override;
};

}  // namespace ui
