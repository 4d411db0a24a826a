#pragma once

#include "screens/store/PricingButtonData.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/modals/ModalBase.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

class MinMaxSelector;

struct ModalPurchaseConfirmationScreenData : ModalBaseScreenData {
    int32_t OwnedCount = 0;
    int32_t AvailableCount = 0;  ///< how many can still be bought; -1 for no limit
    int32_t Quantity = 0;        ///< what one purchase gives
    std::string AddressableIconName;
    PricingButtons ButtonData;
    bool CanPurchaseMultiple = false;
    bool IsSaved = false;
    bool HasPurchaseLimit = false;
    /// For the buttons without a callback of their own.
    std::function<void(int32_t amount, const economy::PricingPtr& pricing)> StorePurchaseCallback;
    /// The first entry is what the modal shows.
    economy::BrokerageListPtr OfferRewards;
};

/// Asks before something is bought, how often, and at which price. Besides those of its base its
/// parts are "purchase-modal__container", "purchase-modal__item-container" with a `StoreItem` in
/// "purchase-modal__store-item" or a `BrokerageItemCard` in "purchase-modal__brokerage-slot",
/// labels, a `MinMaxSelector` and the `SelectorButton` of "purchase-modal__max-button".
class ModalPurchaseConfirmation : public ModalBase {
public:
    ScreenDataPtr MakeData() const override {
        return std::make_shared<ModalPurchaseConfirmationScreenData>();
    }

    void SetOwnedCount(int count);
    void SetAvailableCount(int count);
    void SetHasPurchaseLimit(bool has);
    void SetCanPurchaseMultiple(bool can);
    void SetIsSaved(bool saved);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    struct PriceButton {
        PricingButtonData Data;
        std::shared_ptr<StandardButtonData> Shown;
    };

    void OnInit() override;

    /// What a button does before the modal closes.
    virtual void Buy(const PricingButtonData& button, int32_t amount);
    /// Counts on and shows what that many cost.
    virtual void OnSelectorAmountUpdated(int step);

    int32_t Amount();
    /// Those with a price.
    const std::vector<PriceButton>& PriceButtons() const { return _prices; }

private:
    using PurchaseData = ModalPurchaseConfirmationScreenData;

    void AddButtons(const PricingButtons& buttons);
    void ResetSelector();
    void ShowItem(const PurchaseData& data);
    base::Task<BrokerageItemCardDataPtr> CardOf(economy::BrokerageListPtr rewards);

    int32_t _availableCount = 0;
    bool _canPurchaseMultiple = false;
    std::vector<PriceButton> _prices;
    LatestRequest _card;
};

}  // namespace ui
