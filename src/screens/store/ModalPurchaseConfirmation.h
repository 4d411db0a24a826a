#pragma once

#include "screens/store/PricingButtonData.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/modals/ModalBase.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

class MinMaxSelector;

struct ModalPurchaseConfirmationScreenData : ModalBaseScreenData {
    int32_t OwnedCount = 0;
    int32_t AvailableCount = 0;  ///< how many can still be bought; -1 if unlimited
    int32_t Quantity = 0;        ///< the amount received with each purchase
    std::string AddressableIconName;
    PricingButtons ButtonData;
    bool CanPurchaseMultiple = false;
    bool IsSaved = false;
    bool HasPurchaseLimit = false;
    /// Called by the buttons that have no callback of their own.
    std::function<void(int32_t amount, const economy::PricingPtr& pricing)> StorePurchaseCallback;
    /// The modal shows the first entry.
    economy::BrokerageListPtr OfferRewards;
};

/// Asks for confirmation before a purchase, and lets the player choose the amount and the price. In
/// addition to the parts of `ModalBase`, the document contains "purchase-modal__container",
/// "purchase-modal__item-container" with a `StoreItem` in "purchase-modal__store-item" or a
/// `BrokerageItemCard` in "purchase-modal__brokerage-slot", labels, a `MinMaxSelector` and a
/// `SelectorButton` in "purchase-modal__max-button".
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

    /// Called when a button is pressed, before the modal closes.
    virtual void Buy(const PricingButtonData& button, int32_t amount);
    /// Changes the amount by `step` and updates the prices.
    virtual void OnSelectorAmountUpdated(int step);

    int32_t Amount();
    /// Returns the buttons that have a price.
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
