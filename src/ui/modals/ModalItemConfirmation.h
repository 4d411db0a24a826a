#pragma once

#include "ui/modals/ModalConfirmation.h"

namespace ui {

struct ModalItemConfirmationScreenData : ModalConfirmationScreenData {
    economy::PresentationEntries Items;
    bool ShowSelector = false;
    /// How many more items the player can add with the selector.
    std::optional<int> Quantity;
    std::function<void(int step)> OnSelectorClicked;
};

/// A confirmation dialog that also shows the items in question, in "itemContainer". It can ask for
/// a quantity, with a `MinMaxSelector` in "selectorContainer".
class ModalItemConfirmation : public ModalConfirmation {
public:
    ScreenDataPtr MakeData() const override {
        return std::make_shared<ModalItemConfirmationScreenData>();
    }

protected:
    void OnInit() override;
};

}  // namespace ui
