#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "heroes/gears/GearWithState.h"
#include "ui/modals/ModalBase.h"

namespace ui {

struct SalvageRuneModalScreenData : ModalBaseScreenData {
    /// `confirmed` is called to sell the rune.
    explicit SalvageRuneModalScreenData(heroes::GearPtr rune = {},
                                        std::function<void()> confirmed = {});

    heroes::GearPtr Rune;
    std::function<void()> OnSalvageConfirmClicked;
};

/// Asks whether to sell a rune, and shows the proceeds in "salvage-rune-modal__item-list".
class SalvageRuneModal : public ModalBase {
public:
    ScreenDataPtr MakeData() const override {
        return std::make_shared<SalvageRuneModalScreenData>();
    }

protected:
    void OnInit() override;
    base::Task<> OnInitAsync() override;
};

}  // namespace ui
