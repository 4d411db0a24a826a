#pragma once

#include "screens/store/ModalPurchaseConfirmation.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

struct ModalUnlockLevelsScreenData : ModalPurchaseConfirmationScreenData {
    using PricePtr = economy::GamestoreManager::PricePtr;

    ModalUnlockLevelsScreenData();

    int32_t StartingLevel = 1;  ///< the player's current level
    std::function<void(const PricePtr& price, int32_t quantity)> GameStorePurchaseCallback;
};

/// Asks how many levels of the battle pass to buy. The label "purchase-modal__callout-label" shows
/// the level that the player would reach.
class ModalUnlockLevels final : public ModalPurchaseConfirmation {
public:
    ScreenDataPtr MakeData() const override {
        return std::make_shared<ModalUnlockLevelsScreenData>();
    }

    /// Returns a button for each price of a level, except those that can't be shown.
    static base::Task<PricingButtons> ButtonsFor(
        std::vector<economy::GamestoreManager::PricePtr> prices);

protected:
    void OnInit() override;
    void Buy(const PricingButtonData& button, int32_t amount) override;
    void OnSelectorAmountUpdated(int step) override;

private:
    const ModalUnlockLevelsScreenData* LevelsData() const {
        return dynamic_cast<const ModalUnlockLevelsScreenData*>(Data().get());
    }
    void ShowGoal(int32_t amount);

    LatestRequest _balances;
    Animation _animGoal{*this};
};

}  // namespace ui
