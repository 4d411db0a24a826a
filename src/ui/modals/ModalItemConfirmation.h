#pragma once

#include "ui/modals/ModalConfirmation.h"

namespace ui {

struct ModalItemConfirmationScreenData : ModalConfirmationScreenData {
    economy::PresentationEntries Items;
    bool ShowSelector = false;
    /// How many more the selector may add.
    std::optional<int> Quantity;
    std::function<void(int step)> OnSelectorClicked;
};

/// Also shows what the question is about, in "itemContainer", and may ask how many: a
/// `MinMaxSelector` in "selectorContainer".
class ModalItemConfirmation : public ModalConfirmation {
public:
    ScreenDataPtr MakeData() const override {
        return std::make_shared<ModalItemConfirmationScreenData>();
    }

protected:
    void OnInit() override;
};

}  // namespace ui
