#pragma once

#include "screens/store/StoreListItem.h"
#include "ui/modals/SwapModal.h"

namespace ui {

struct ReplaceOfferModalData : ModalBaseScreenData {
    StoreListItems Items;  ///< the pinned offer, then the one to pin instead
    std::function<void()> ConfirmCallback;
};

/// Asks whether to pin another offer instead of the current one, and shows both. The
/// `StandardButton` in "confirm-button" confirms it.
class ReplaceOfferModal : public SwapModal {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<ReplaceOfferModalData>(); }

protected:
    void OnInit() override;
};

}  // namespace ui
